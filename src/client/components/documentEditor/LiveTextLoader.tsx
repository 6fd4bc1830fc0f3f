import { type FocusEvent, type KeyboardEvent, type ReactNode, useEffect, useLayoutEffect, useState } from 'react';
import { appendPlainText } from '#common/documentEditor/jsonContentEdits.ts';
import { useUpdatedRef } from '../../utils/react/useUpdatedRef.ts';
import type { LiveTextProps } from './elementTextTypes.ts';
import type { LazyEditor } from './lazyEditor.ts';
import { typingBufferSingleton } from './typingBufferSingleton.ts';

export type LiveTextLoaderProps = LiveTextProps & { lazyEditor: LazyEditor; fallback: ReactNode };

function focusCatcher(field: HTMLTextAreaElement | null) {
  if (!field) return;
  field.value = typingBufferSingleton.getChars();
  field.focus({ preventScroll: true });
}

/** In a field, Tab would take the focus away, and with it all that is typed next. */
function catchTab(event: KeyboardEvent<HTMLTextAreaElement>, takesTabs: boolean) {
  if (event.key !== 'Tab') return;
  event.preventDefault();
  if (!takesTabs) return;
  typingBufferSingleton.addChar('\t');
  event.currentTarget.value = typingBufferSingleton.getChars();
}

type TypingCatcherProps = { takesTabs?: boolean; onBlur?: (event: FocusEvent) => void };

/** A real field, so that Backspace, pasting and composed characters work, and no key is taken for a shortcut. */
export const TypingCatcher = ({ takesTabs = false, onBlur }: TypingCatcherProps) => (
  <textarea
    className="TypingCatcher"
    aria-label="Text"
    ref={focusCatcher}
    onBlur={onBlur}
    onKeyDown={(event) => catchTab(event, takesTabs)}
    onInput={({ currentTarget }) => {
      typingBufferSingleton.clear();
      typingBufferSingleton.addChar(currentTarget.value);
    }}
  />
);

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
      const typed = typingBufferSingleton.getChars();
      if (!typed) return;
      typingBufferSingleton.clear();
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
      {isEditing && <TypingCatcher takesTabs={props.kind !== 'task'} />}
    </>
  );
}
