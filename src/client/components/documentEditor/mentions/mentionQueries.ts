import type { Node, ResolvedPos } from '@tiptap/pm/model';
import { type EditorState, TextSelection } from '@tiptap/pm/state';
import { JsonMarkType } from '#common/documentEditor/jsonContent.ts';
import { MENTION_SEARCH_REGEX } from '../../editor/plugins/mentions/mentionUtils.ts';

export type Range = { from: number; to: number };
export type SuggestionMatch = { range: Range; query: string };

export const getMentionMark = (node: Node | null | undefined) =>
  node?.marks.find(({ type }) => type.name === JsonMarkType.textMention);

/** The "@" and what has been typed after it, up to the caret. */
export function findSuggestionMatch({ nodeBefore, pos }: ResolvedPos): SuggestionMatch | undefined {
  const match = getMentionMark(nodeBefore) ? null : MENTION_SEARCH_REGEX.exec(nodeBefore?.text ?? '');
  return match ? { range: { from: pos - match[0].length, to: pos }, query: match[1] } : undefined;
}

/** The mention to which the character after the position belongs. It bears no other mark, so it is one node. */
export function getMentionAfter({ parent, pos, textOffset, parentOffset }: ResolvedPos): Range | undefined {
  const { node } = parent.childAfter(parentOffset);
  return node && getMentionMark(node) ? { from: pos - textOffset, to: pos - textOffset + node.nodeSize } : undefined;
}

/** The mention in which a position lies. Its edges do not count. */
export const getContainingMention = (position: ResolvedPos) =>
  position.textOffset > 0 ? getMentionAfter(position) : undefined;

/** Where the caret goes in place of a target inside a mention. A caret that is inside one already moves freely. */
export function getCursorSkipSelection({ doc, selection }: EditorState, target: number, extend: boolean) {
  if (target < 0 || target > doc.content.size || getContainingMention(selection.$head)) return undefined;
  const mention = getContainingMention(doc.resolve(target));
  if (!mention || getContainingMention(selection.$anchor)?.from === mention.from) return undefined;

  const edge = target > selection.head ? mention.to : mention.from;
  return TextSelection.create(doc, extend ? selection.anchor : edge, edge);
}
