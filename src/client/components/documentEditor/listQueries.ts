// Only types come from the editor's libraries here: the toolbar reads this without loading them.
import type { ResolvedPos } from '@tiptap/pm/model';
import type { Selection } from '@tiptap/pm/state';
import { LIST_CONTAINER_TYPES } from '#common/documentEditor/jsonContent.ts';

export function findClosestList($position: ResolvedPos) {
  for (let depth = $position.depth; depth > 0; depth--) {
    const node = $position.node(depth);
    if (LIST_CONTAINER_TYPES.has(node.type.name)) return { node, pos: $position.before(depth) };
  }
  return undefined;
}

export const isListTypeClosestActive = (listType: string) => (editor?: { state: { selection: Selection } } | null) => {
  const $from = editor?.state.selection.$from;
  // "Select all" starts before the first block.
  const list = $from?.depth ? findClosestList($from)?.node : $from?.nodeAfter;
  return list?.type.name === listType;
};
