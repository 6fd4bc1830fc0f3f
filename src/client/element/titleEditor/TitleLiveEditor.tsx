import type { Editor, Extensions } from '@tiptap/core';
import { HardBreak } from '@tiptap/extension-hard-break';
import { Text } from '@tiptap/extension-text';
import { use, useState } from 'react';
import { isTiptapSelectionCollapsedAtEnd } from '#common/documentEditor/documentUtils.ts';
import type { LiveTextProps } from '../../components/documentEditor/elementTextTypes.ts';
import { KeyboardShortcuts, Placeholder, TypingBuffer } from '../../components/documentEditor/extensions/behaviours.ts';
import { Paragraph } from '../../components/documentEditor/extensions/blocks.ts';
import type { GetTextProps } from '../../components/documentEditor/extensions/commonExtensions.ts';
import { EmptyDelete } from '../../components/documentEditor/extensions/EmptyDelete.ts';
import { ExternalStoreSynchroniser } from '../../components/documentEditor/extensions/ExternalStoreSynchroniser.ts';
import { AppUndo, OneLineDocument } from '../../components/documentEditor/extensions/taskExtensions.ts';
import { LiveText } from '../../components/documentEditor/live/LiveText.tsx';
import { useAppDispatch } from '../../store/storeHooks.ts';
import type { AppDispatch } from '../../store/storeTypes.ts';
import { useUpdatedRef } from '../../utils/react/useUpdatedRef.ts';
import { redoAction, undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import { TitleLeaveContext } from './titleLeaveContext.ts';

/** Without delay, so that the next key already reaches whatever is edited next. */
function saveAndLeave(editor: Editor, leave: (() => void) | undefined) {
  editor.commands.flushPendingUpdate();
  leave?.();
  return true;
}

function getTitleExtensions(getProps: GetTextProps, dispatch: AppDispatch, onLeave: () => void): Extensions {
  const leave = ({ editor }: { editor: Editor }) => saveAndLeave(editor, onLeave);
  const leaveAtEnd = (key: { editor: Editor }) => isTiptapSelectionCollapsedAtEnd(key.editor.state) && leave(key);

  return [
    OneLineDocument,
    Paragraph,
    Text,
    HardBreak,
    TypingBuffer,
    Placeholder.configure({ getPlaceholder: () => getProps().placeholder }),
    EmptyDelete.configure({ onEmptyDelete: (editor) => saveAndLeave(editor, getProps().onEmptyBackspace) }),
    ExternalStoreSynchroniser.configure({
      onDebouncedUpdate: (content, transactionId) => getProps().saveContent(content, transactionId),
    }),
    AppUndo.configure({ onUndo: () => dispatch(undoAction()), onRedo: () => dispatch(redoAction()) }),
    KeyboardShortcuts.configure({
      keyboardShortcuts: {
        Enter: leave,
        Tab: leave,
        ArrowDown: leaveAtEnd,
        ArrowRight: leaveAtEnd,
        'Mod-Enter': () => true,
      },
    }),
  ];
}

export function TitleLiveEditor(props: LiveTextProps) {
  const dispatch = useAppDispatch();
  const onLeave = useUpdatedRef(use(TitleLeaveContext));
  const [getExtensions] = useState(
    () => (getProps: GetTextProps) => getTitleExtensions(getProps, dispatch, () => onLeave.current?.()),
  );
  return <LiveText {...props} getExtensions={getExtensions} />;
}
