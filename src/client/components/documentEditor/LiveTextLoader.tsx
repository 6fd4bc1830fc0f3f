import { type ReactNode, useEffect, useLayoutEffect, useState } from 'react';
import { appendPlainText } from '#common/documentEditor/jsonContentEdits.ts';
import { getIsTouchSelector } from '../../platform/platformSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { typingBufferSingleton } from '../../utils/keyboard/typingBufferSingleton.ts';
import { useUpdatedRef } from '../../utils/react/useUpdatedRef.ts';
import type { LiveTextProps } from './elementTextTypes.ts';
import type { LazyEditor } from './lazyEditor.ts';
import { TypingCatcher } from './TypingCatcher.tsx';

export type LiveTextLoaderProps = LiveTextProps & { lazyEditor: LazyEditor; fallback: ReactNode };

/** Shows the fallback and collects what is typed until the editor's code has arrived. */
export function LiveTextLoader({ lazyEditor, fallback, ...props }: LiveTextLoaderProps) {
  const [LiveEditor, setLiveEditor] = useState(lazyEditor.getLoaded);
  const [isComposing, setIsComposing] = useState(false);
  const isTouch = useAppSelector(getIsTouchSelector);
  const latest = useUpdatedRef(props);
  const { isEditing } = props;

  useEffect(() => {
    lazyEditor.load().then((loaded) => setLiveEditor(() => loaded));
  }, [lazyEditor]);

  useLayoutEffect(() => {
    if (!isEditing) return;
    // When editing ends before an editor has the focus, what was typed is neither lost nor left for the next element.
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
      setIsComposing(false);
      latest.current.startCaret.current = null;
    };
  }, [isEditing, latest]);

  // A screen keyboard composes every word, and goes on with it elsewhere.
  if (LiveEditor && (isTouch || !isComposing)) return <LiveEditor {...props} />;
  return (
    <>
      {fallback}
      {isEditing && <TypingCatcher onCompose={setIsComposing} isShown={!!LiveEditor} />}
    </>
  );
}
