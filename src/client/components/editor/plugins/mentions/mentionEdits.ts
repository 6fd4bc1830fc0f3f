import { EditorState, Modifier } from 'draft-js';
import { editorGetCurrentBlock, editorGetTextPriorToSelection, mergeContent } from '../../customRichUtils/blocks.ts';
import { editorGetCurrentInlineStyle } from '../../customRichUtils/inlineStyles.ts';
import { selectInBlock } from '../../customRichUtils/selection.ts';
import { DRAFT_ENTITY_MUTABILITY } from '../../draftjsConstants.ts';
import { ENTITIES, STYLE_COMMANDS } from '../../richText/richTextConstants.ts';
import { hasSelectionInCodeBlock } from '../codeEditor/codeEdits.ts';
import type { MentionRecord } from './mentionsSelector.ts';
import { MENTION_SEARCH_REGEX, PUNCTUATION_REGEX } from './mentionUtils.ts';

/** An "@" at `start` of a block, and what has been typed after it up to the caret. */
export type MentionSearch = { blockKey: string; start: number; query: string };

/** A search's "@" begins a word, or follows a link or a mention. Their own characters are never part of a search. */
export function findMentionSearch(editorState: EditorState): MentionSearch | undefined {
  const isCode =
    hasSelectionInCodeBlock(editorState) || editorGetCurrentInlineStyle(editorState).has(STYLE_COMMANDS.CODE);
  const before = editorGetTextPriorToSelection(editorState);
  const match = /[@＠]([^@＠\s]*)$/.exec(before);
  if (!match || isCode || !editorState.getSelection().isCollapsed()) return undefined;

  const block = editorGetCurrentBlock(editorState);
  const start = match.index;
  const beginsWord = MENTION_SEARCH_REGEX.test(before) || block.getEntityAt(start - 1);
  const hasEntity = block
    .getCharacterList()
    .slice(start, before.length)
    .some((character) => !!character?.getEntity());
  return beginsWord && !hasEntity ? { blockKey: block.getKey(), start, query: match[1] } : undefined;
}

/** The mention's record holds no more than the text needs, because everybody who reads the text gets it. */
export function addMention(editorState: EditorState, { id, name }: Pick<MentionRecord, 'id' | 'name'>) {
  const search = findMentionSearch(editorState);
  if (!search) return editorState;

  const selection = editorState.getSelection();
  const end = selection.getStartOffset();
  const content = editorState
    .getCurrentContent()
    .createEntity(ENTITIES.MENTION, DRAFT_ENTITY_MUTABILITY.IMMUTABLE, { mention: { id, name } });
  const typed = selectInBlock(search.blockKey, search.start, end);
  const named = Modifier.replaceText(content, typed, `@${name}`, undefined, content.getLastCreatedEntityKey());
  const endsBlock = end === editorGetCurrentBlock(editorState).getLength();
  const spaced = endsBlock ? Modifier.insertText(named, named.getSelectionAfter(), ' ') : named;
  return EditorState.push(editorState, mergeContent(spaced, { selectionBefore: selection }), 'apply-entity');
}

/** Punctuation takes the place of the space that came with the mention just made. */
export function punctuateMention(editorState: EditorState, typed: string) {
  const selection = editorState.getSelection();
  const block = editorGetCurrentBlock(editorState);
  const offset = selection.getStartOffset();
  const followsSpace = selection.isCollapsed() && offset >= 2 && block.getText()[offset - 1] === ' ';
  const entityKey = PUNCTUATION_REGEX.test(typed) && followsSpace && block.getEntityAt(offset - 2);
  const content = editorState.getCurrentContent();
  if (!entityKey || entityKey !== content.getLastCreatedEntityKey()) return undefined;
  if (content.getEntity(entityKey).getType() !== ENTITIES.MENTION) return undefined;

  const space = selectInBlock(block.getKey(), offset - 1, offset);
  return EditorState.push(editorState, Modifier.replaceText(content, space, typed), 'insert-characters');
}
