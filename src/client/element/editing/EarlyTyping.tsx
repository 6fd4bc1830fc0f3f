import { type KeyboardEvent, useLayoutEffect } from 'react';
import { TypingCatcher } from '../../components/documentEditor/LiveTextLoader.tsx';
import { typingBufferSingleton } from '../../components/documentEditor/typingBufferSingleton.ts';
import { loadOnceServed } from '../../routing/loadOnceServed.ts';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getCurrentlyEditingEditorKey, getCurrentlyEditingId } from './currentlyEditingSelector.ts';

type EarlyTypingProps = {
  editorKey: string;
  /** Whether Tab is collected as a character. */
  takesTabs?: boolean;
  /** Loads what stores the text when editing ends before the views have come. */
  loadSave: () => Promise<(id: string, typed: string) => AppThunk<unknown>>;
};

const getEditedId = (state: RootState, editorKey: string) =>
  getCurrentlyEditingEditorKey(state) === editorKey ? getCurrentlyEditingId(state) : undefined;

/** Holds the keyboard for an edited element whose views are still on their way. They take over the typing buffer. */
export function EarlyTyping({ editorKey, takesTabs, loadSave }: EarlyTypingProps) {
  const { dispatch, getState } = useAppStore();
  const id = useAppSelector((state) => getEditedId(state, editorKey));

  useLayoutEffect(() => {
    if (!id) return;
    return () => {
      const typed = typingBufferSingleton.getChars();
      if (!typed || getEditedId(getState(), editorKey) === id) return;
      typingBufferSingleton.clear();
      loadOnceServed(loadSave).then((save) => dispatch(save(id, typed)));
    };
  }, [id, editorKey, loadSave, dispatch, getState]);

  function catchTab(event: KeyboardEvent) {
    if (event.key !== 'Tab') return;
    event.preventDefault();
    if (takesTabs) typingBufferSingleton.addChar('\t');
    (event.target as HTMLTextAreaElement).value = typingBufferSingleton.getChars();
  }

  return (
    id && (
      // biome-ignore lint/a11y/noStaticElementInteractions: the keys are those of the field inside
      <div onKeyDown={catchTab}>
        <TypingCatcher />
      </div>
    )
  );
}
