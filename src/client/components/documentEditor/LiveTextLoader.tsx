import {
  type FocusEvent,
  type KeyboardEvent,
  type ReactNode,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { appendPlainText } from '#common/documentEditor/jsonContentEdits.ts';
import { useUpdatedRef } from '../../utils/react/useUpdatedRef.ts';
import type { LiveTextProps } from './elementTextTypes.ts';
import type { LazyEditor } from './lazyEditor.ts';
import { typingBufferSingleton } from './typingBufferSingleton.ts';

export type LiveTextLoaderProps = LiveTextProps & { lazyEditor: LazyEditor; fallback: ReactNode };

const focusCatcher = (field: HTMLTextAreaElement | null) => field?.focus({ preventScroll: true });

/** Input methods and screen keyboards take back some of what they have written, and write on from there. */
function passOnChange(before: string, after: string) {
  const [old, fresh] = [[...before], [...after]];
  const changedAt = old.findIndex((character, index) => character !== fresh[index]);
  const keptCount = changedAt < 0 ? old.length : changedAt;
  typingBufferSingleton.addChar('\b'.repeat(old.length - keptCount) + fresh.slice(keptCount).join(''));
}

/** A real field, so that pasting and composed characters work, and no key is taken for a shortcut. */
export function TypingCatcher({ onBlur }: { onBlur?: (event: FocusEvent) => void }) {
  const passedOn = useRef('');

  /** Moves and deletions are meant for the text that the editor will show. Tab would take the focus away. */
  function catchKey(event: KeyboardEvent<HTMLTextAreaElement>) {
    if (event.nativeEvent.isComposing || !typingBufferSingleton.addKey(event)) return;
    event.preventDefault();
    event.currentTarget.value = '';
    passedOn.current = '';
  }

  return (
    <textarea
      className="TypingCatcher"
      aria-label="Text"
      ref={focusCatcher}
      onBlur={onBlur}
      onKeyDown={catchKey}
      onInput={({ currentTarget }) => {
        passOnChange(passedOn.current, currentTarget.value);
        passedOn.current = currentTarget.value;
      }}
    />
  );
}

/** Shows the fallback and collects what is typed until the editor's code has arrived. */
export function LiveTextLoader({ lazyEditor, fallback, ...props }: LiveTextLoaderProps) {
  const [LiveEditor, setLiveEditor] = useState(lazyEditor.getLoaded);
  const latest = useUpdatedRef(props);
  const { isEditing } = props;

  useEffect(() => {
    lazyEditor.load().then((loaded) => setLiveEditor(() => loaded));
  }, [lazyEditor]);

  useLayoutEffect(() => {
    if (!isEditing) return;
    // When editing ends before an editor has had the focus, the typed text is neither lost nor left for the next element.
    const saveTypedText = () => {
      const { content, saveContent, saveTypedLines } = latest.current;
      const typed = typingBufferSingleton.takeLeftover();
      if (!typed) return;
      if (saveTypedLines) saveTypedLines(typed);
      else saveContent(appendPlainText(content, typed));
    };
    window.addEventListener('beforeunload', saveTypedText);
    return () => {
      window.removeEventListener('beforeunload', saveTypedText);
      saveTypedText();
    };
  }, [isEditing, latest]);

  if (LiveEditor) return <LiveEditor {...props} />;
  return (
    <>
      {fallback}
      {isEditing && <TypingCatcher />}
    </>
  );
}
