import { type Editor, Extension, type Extensions, type KeyboardShortcutCommand } from '@tiptap/core';
import { HardBreak } from '@tiptap/extension-hard-break';
import { Text } from '@tiptap/extension-text';
import { Fragment, Slice } from '@tiptap/pm/model';
import { Plugin, PluginKey } from '@tiptap/pm/state';
import { use, useState } from 'react';
import { isTiptapSelectionCollapsedAtEnd } from '#common/documentEditor/documentUtils.ts';
import type { LiveTextProps } from '../../components/documentEditor/elementTextTypes.ts';
import { KeyboardShortcuts, Placeholder, TypingBuffer } from '../../components/documentEditor/extensions/behaviours.ts';
import { Paragraph } from '../../components/documentEditor/extensions/blocks.ts';
import { type GetTextProps, saveAndRun } from '../../components/documentEditor/extensions/commonExtensions.ts';
import { EmptyDelete } from '../../components/documentEditor/extensions/EmptyDelete.ts';
import { ExternalStoreSynchroniser } from '../../components/documentEditor/extensions/ExternalStoreSynchroniser.ts';
import { AppUndo, OneLineDocument } from '../../components/documentEditor/extensions/taskExtensions.ts';
import { LiveText } from '../../components/documentEditor/live/LiveText.tsx';
import { useAppDispatch } from '../../store/storeHooks.ts';
import type { AppDispatch } from '../../store/storeTypes.ts';
import { useUpdatedRef } from '../../utils/react/useUpdatedRef.ts';
import { redoAction, undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import { TitleLeaveContext, type TitleLeaveKey } from './titleLeaveContext.ts';

/** Pastes a text as one line: each line break between words becomes a space, and those at the ends are dropped. */
const OneLinePaste = Extension.create({
  name: 'oneLinePaste',
  addProseMirrorPlugins: () => [
    new Plugin({
      key: new PluginKey('oneLinePaste'),
      props: {
        transformPasted({ content }, { state }) {
          const text = content
            .textBetween(0, content.size, '\n', '\n')
            .replace(/^\s*\n|\n\s*$/g, '')
            .replace(/\n/g, ' ');
          return text ? new Slice(Fragment.from(state.schema.text(text)), 0, 0) : Slice.empty;
        },
      },
    }),
  ],
});

/** Saves the title without delay, so that the next key already reaches whatever is edited next. */
function saveAndLeave(editor: Editor, leave: (() => void) | undefined) {
  editor.commands.flushPendingUpdate();
  leave?.();
  return true;
}

function getTitleExtensions(
  getProps: GetTextProps,
  dispatch: AppDispatch,
  onLeave: (key: TitleLeaveKey) => void,
): Extensions {
  const leaveBy =
    (key: TitleLeaveKey): KeyboardShortcutCommand =>
    ({ editor }) =>
      saveAndLeave(editor, () => onLeave(key));
  const leaveAtEnd: KeyboardShortcutCommand = (shortcut) =>
    isTiptapSelectionCollapsedAtEnd(shortcut.editor.state) && leaveBy('Arrow')(shortcut);

  return [
    OneLineDocument,
    Paragraph,
    Text,
    HardBreak,
    OneLinePaste,
    TypingBuffer,
    Placeholder.configure({ getPlaceholder: () => getProps().placeholder }),
    EmptyDelete.configure({ onEmptyDelete: (editor) => saveAndLeave(editor, getProps().onEmptyBackspace) }),
    ExternalStoreSynchroniser.configure({
      onDebouncedUpdate: (content, transactionId) => getProps().saveContent(content, transactionId),
    }),
    AppUndo.configure({ onUndo: () => dispatch(undoAction()), onRedo: () => dispatch(redoAction()) }),
    KeyboardShortcuts.configure({
      keyboardShortcuts: {
        Enter: leaveBy('Enter'),
        'Mod-Enter'({ editor }) {
          saveAndRun(editor, getProps().onCommandEnter);
          return true;
        },
        Tab: leaveBy('Tab'),
        'Shift-Tab': leaveBy('Shift-Tab'),
        ArrowDown: leaveAtEnd,
        ArrowRight: leaveAtEnd,
      },
    }),
  ];
}

export function TitleLiveEditor(props: LiveTextProps) {
  const dispatch = useAppDispatch();
  const onLeave = useUpdatedRef(use(TitleLeaveContext));
  const [getExtensions] = useState(
    () => (getProps: GetTextProps) => getTitleExtensions(getProps, dispatch, (key) => onLeave.current?.(key)),
  );
  return <LiveText {...props} getExtensions={getExtensions} />;
}
