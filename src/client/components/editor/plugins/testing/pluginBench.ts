import { EditorState, Modifier } from 'draft-js';
import type { KeyboardEvent } from 'react';
import type { RawContent } from '#common/documentEditor/rawContent.ts';
import { toRawContent } from '../../customRichUtils/rawConversion.ts';
import { selectInBlock } from '../../customRichUtils/selection.ts';
import { replaceSelectionWithText } from '../../customRichUtils/text.ts';
import type { EditorHostProps, EditorPlugin, PluginFunctions } from '../pluginTypes.ts';
import { composePlugins } from '../utils/pluginHost.ts';

/** One line a block: its type unless plain, its true data keys, its text, then each style and entity with its text. */
export const describeContent = ({ blocks, entityMap }: RawContent) =>
  blocks.map(({ type, data, text, inlineStyleRanges, entityRanges }) => {
    const covered = ({ offset, length }: { offset: number; length: number }) => text.slice(offset, offset + length);
    const labels = [type, ...Object.keys(data).filter((key) => data[key])].filter((label) => label !== 'unstyled');
    return [
      labels.map((label) => `${label}:`).join('') + text,
      ...inlineStyleRanges.map((range) => `${range.style}(${covered(range)})`),
      ...entityRanges.map(
        (range) => `${entityMap[range.key].data.url ?? entityMap[range.key].type}(${covered(range)})`,
      ),
    ].join(' | ');
  });

/** Plugins at work on a text without a page. What none of them takes is done as the framework would. */
export function createPluginBench(plugins: EditorPlugin[], props: Partial<EditorHostProps> = {}) {
  let state = EditorState.moveFocusToEnd(EditorState.createEmpty());
  const editor: PluginFunctions = {
    getEditorState: () => state,
    setEditorState(next) {
      state = next;
    },
    getProps: () => ({ isEditable: true, isEditing: true, saveCurrentContent() {}, ...props }),
  };
  const host = composePlugins(plugins, editor);

  function createEvent(init: KeyboardEventInit & { keyCode?: number }) {
    const event = new window.KeyboardEvent('keydown', { ...init, cancelable: true });
    return Object.assign(event, { isPropagationStopped: () => event.cancelBubble }) as unknown as KeyboardEvent;
  }

  function press(init: Parameters<typeof createEvent>[0]) {
    const command = host.keyBindingFn(createEvent(init));
    return command && host.handleKeyCommand(command) !== 'handled' ? command : undefined;
  }

  function backspace() {
    if (press({ key: 'Backspace', keyCode: 8 }) !== 'backspace') return;
    const caret = state.getSelection();
    const character = selectInBlock(caret.getStartKey(), caret.getStartOffset() - 1, caret.getStartOffset());
    state = EditorState.push(
      state,
      Modifier.removeRange(state.getCurrentContent(), character, 'backward'),
      'remove-range',
    );
  }

  return {
    editor,
    press,
    paste: (plain: string, html?: string) => host.handlePastedText(plain, html),
    /** "\n" is Return, "\b" Backspace. */
    type(keys: string) {
      for (const key of keys) {
        if (key === '\n') host.handleReturn(createEvent({ key: 'Enter' }));
        else if (key === '\b') backspace();
        else if (host.handleBeforeInput(key) !== 'handled') state = replaceSelectionWithText(state, key);
      }
    },
    /** Selects within the caret's block. */
    select(start: number, end = start) {
      state = EditorState.forceSelection(state, selectInBlock(state.getSelection().getStartKey(), start, end));
    },
    undo() {
      state = EditorState.undo(state);
    },
    read: () => describeContent(toRawContent(state.getCurrentContent())),
  };
}
