import { type ContentState, EditorState, type SelectionState } from 'draft-js';
import { matchSequences } from '#common/utils/matchSequences.ts';
import {
  type EditorPoint,
  forceFocus,
  getRangeEndPoint,
  getSelectionRange,
  getSelectionStateForContent,
} from './selection.ts';

/** One entry for the start of each block, and one for each position in it. */
const getCharacters = (content: ContentState) =>
  content.getBlocksAsArray().flatMap((block) => [`block ${block.getKey()}`, ...block.getText().split('')]);

type MoveSelection = (selection: SelectionState) => SelectionState;

/** Leads selections from a text to what has become of it. Text that comes in right at the caret stands behind it. */
export function createSelectionMove(before: ContentState, after: ContentState): MoveSelection {
  if (before === after) return (selection) => selection;
  const [characters, newCharacters] = [before, after].map(getCharacters);
  const matches = new Map([...matchSequences(characters, newCharacters), [characters.length, newCharacters.length]]);

  /** Takes and answers the character before a caret. Where that one is gone, the caret stands in front of the next. */
  function moveCharacter(index: number): number {
    const next = matches.get(index + 1);
    if (next && !matches.has(index)) return next - 1;
    let known = index;
    while (known > 0 && !matches.has(known)) known--;
    return matches.get(known) ?? 0;
  }

  function movePoint(key: string, offset: number): EditorPoint {
    const blocks = before.getBlocksAsArray();
    const blocksBefore = blocks.slice(0, blocks.indexOf(before.getBlockForKey(key)));
    let rest = moveCharacter(blocksBefore.reduce((index, block) => index + 1 + block.getLength(), offset));
    for (const block of after.getBlocksAsArray()) {
      if (rest <= block.getLength()) return { key: block.getKey(), offset: rest };
      rest -= 1 + block.getLength();
    }
    return getRangeEndPoint(getSelectionRange(getSelectionStateForContent(after)));
  }

  return (selection) => {
    const anchor = movePoint(selection.getAnchorKey(), selection.getAnchorOffset());
    const focus = movePoint(selection.getFocusKey(), selection.getFocusOffset());
    return selection.merge({
      anchorKey: anchor.key,
      anchorOffset: anchor.offset,
      focusKey: focus.key,
      focusOffset: focus.offset,
    });
  };
}

/** The editor gets the focus only if the selection has it. */
export const placeSelection = (editorState: EditorState, selection: SelectionState) =>
  selection.getHasFocus() ? forceFocus(editorState, selection) : EditorState.acceptSelection(editorState, selection);
