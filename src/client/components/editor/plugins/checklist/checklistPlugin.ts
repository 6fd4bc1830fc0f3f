/*
 * Turns a typed marker into a checklist item and tells Draft.js how to draw such items. When a
 * space is typed, convertMarker looks at the text before the caret and, on a match, changes the
 * block's type and stores whether it is checked. From then on the render map puts the block into a
 * list and blockRendererFn gives it to ChecklistEditorBlock.
 */
import type { EditorState } from 'draft-js';
import { createElement } from 'react';
import { sendFeatureEvent } from '#client/analytics/analyticsGateway.ts';
import { changeCurrentBlockType, editorGetTextPriorToSelection } from '../../customRichUtils/blocks.ts';
import { BLOCK_METADATA, STYLE_COMMANDS } from '../../richText/richTextConstants.ts';
import { hasSelectionInCodeBlock } from '../codeEditor/codeEdits.ts';
import type { EditorPlugin } from '../pluginTypes.ts';
import { handleWith } from '../utils/handleWith.ts';
import { ChecklistEditorBlock } from './ChecklistEditorBlock.tsx';

const CHECKLIST_BLOCK_TYPE = STYLE_COMMANDS.CHECKLIST;
/**
 * Both anchors are needed, so that the marker is all there is before the caret: `[]` and `[ ]`
 * give an open item, `[x]` and `[X]` a checked one, and `a []` stays text.
 */
const CHECKLIST_MARKDOWN_PATTERN = /^\[(?: ?|(x))\]$/i;

function convertMarker(editorState: EditorState) {
  const marker = CHECKLIST_MARKDOWN_PATTERN.exec(editorGetTextPriorToSelection(editorState));
  // Brackets in code are ordinary text, so there the space is left to the other plugins.
  if (!marker || hasSelectionInCodeBlock(editorState)) return undefined;
  sendFeatureEvent('Checklist', 'CHECKLIST');
  // The group is filled only when the x was typed; for `[ ]` it is undefined and the item starts
  // unchecked.
  return changeCurrentBlockType(editorState, CHECKLIST_BLOCK_TYPE, { [BLOCK_METADATA.CHECKED]: !!marker[1] });
}

export const checklistPlugin: EditorPlugin = {
  blockRenderMap: {
    [CHECKLIST_BLOCK_TYPE]: { element: 'li', wrapper: createElement('ul', { className: 'checklist-ul' }) },
  },
  // Whatever is given as `props` arrives in the component as `blockProps`.
  blockRendererFn: (block, editor) =>
    block.getType() === CHECKLIST_BLOCK_TYPE ? { component: ChecklistEditorBlock, props: editor } : undefined,
  handleBeforeInput: (text, editorState, editor) =>
    handleWith(editor, text === ' ' ? convertMarker(editorState) : undefined),
};
