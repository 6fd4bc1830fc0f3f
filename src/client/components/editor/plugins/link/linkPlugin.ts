import type { ContentBlock } from 'draft-js';
import { findWebAndMailAddresses } from '#common/validation/webAddresses.ts';
import { ENTITIES, STYLE_COMMANDS } from '../../richText/richTextConstants.ts';
import { handleEntityChange } from '../../store/editorCommands.ts';
import type { EditorPlugin } from '../pluginTypes.ts';
import { findEntitiesOfType } from '../utils/findEntitiesOfType.ts';
import { handleWith } from '../utils/handleWith.ts';
import { getPastedUrl } from './getPastedUrl.ts';
import { toLinkEntity } from './linkEntity.ts';
import { AutolinkAnchor, HyperlinkAnchor } from './linkViews.tsx';

/** Finds the same addresses as the text shows while it has no editor. */
function linkStrategy(block: ContentBlock, callback: (start: number, end: number) => void) {
  if (block.getType() === STYLE_COMMANDS.CODE_BLOCK) return;
  for (const { 0: text, index } of findWebAndMailAddresses(block.getText())) {
    const isExcluded = block.getEntityAt(index) || block.getInlineStyleAt(index).has(STYLE_COMMANDS.CODE);
    if (!isExcluded) callback(index, index + text.length);
  }
}

/** Draws stored links and typed addresses. An address that is pasted over selected text becomes its link. */
export const linkPlugin: EditorPlugin = {
  decorators: [
    { strategy: findEntitiesOfType(ENTITIES.LINK), component: HyperlinkAnchor },
    { strategy: linkStrategy, component: AutolinkAnchor },
  ],
  handlePastedText(text, html, editorState, editor) {
    const url = editorState.getSelection().isCollapsed() ? undefined : getPastedUrl(text ?? '', html ?? '');
    return handleWith(editor, url ? handleEntityChange(editorState, toLinkEntity(url)) : undefined);
  },
};
