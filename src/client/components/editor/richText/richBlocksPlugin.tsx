import type { EditorPlugin } from '../plugins/pluginTypes.ts';
import { STYLE_COMMANDS } from './richTextConstants.ts';

/** The block types of notes and documents. Neighbours of one type share their wrapper. */
export const richBlocksPlugin: EditorPlugin = {
  blockRenderMap: {
    [STYLE_COMMANDS.LARGE_HEADING]: { element: 'h1' },
    [STYLE_COMMANDS.HEADING]: { element: 'h2', aliasedElements: ['h3', 'h4', 'h5', 'h6'] },
    [STYLE_COMMANDS.BLOCKQUOTE]: { element: 'div', aliasedElements: ['blockquote'], wrapper: <blockquote /> },
    [STYLE_COMMANDS.CODE_BLOCK]: { element: 'div', aliasedElements: ['pre'], wrapper: <pre /> },
    [STYLE_COMMANDS.LIST]: { element: 'li', wrapper: <ul /> },
    [STYLE_COMMANDS.ORDERED_LIST]: { element: 'li', wrapper: <ol /> },
  },
  // Only the node editor aligns to the right.
  blockStyleFn: (block) => (block.getData().get('text-align-right') ? 'right-text' : undefined),
};
