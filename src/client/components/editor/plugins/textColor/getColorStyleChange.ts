import type { EditorState } from 'draft-js';
import { getAllSelectionInlineStyles } from '../../customRichUtils/inlineStyles.ts';
import type { ColorStyleChange } from '../../store/editorActions.ts';
import { isColorOrBackgroundStyle } from './textColorConstants.ts';

export const getSelectedColorStyles = (editorState: EditorState) =>
  getAllSelectionInlineStyles(editorState).toArray().filter(isColorOrBackgroundStyle);

/** Leaves the style as the only colour or highlight of the selection; without one, none. */
export const getColorStyleChange = (editorState: EditorState, colorStyle?: string): ColorStyleChange => ({
  addedStyles: colorStyle ? [colorStyle] : [],
  removedStyles: getSelectedColorStyles(editorState).filter((style) => style !== colorStyle),
});
