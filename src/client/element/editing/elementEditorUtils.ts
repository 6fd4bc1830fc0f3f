import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getElementTypeDefinition } from '#common/elements/elementRegistry.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { getElementId, getElementType } from '#common/elements/utils/elementPropertyUtils.ts';

export const CAPTION_EDITOR_KEY = 'CAPTION';
export const LINK_TITLE_EDITOR_KEY = 'LINK_TITLE';

/** One element can be on screen several times; where it is drawn tells its editors apart. */
type EditorContext = {
  element?: MaybeElement;
  isFocusedForegroundElement?: boolean;
  isModalView?: boolean;
  editorKey?: string;
};

export const getSpecificEditorId = (elementId: string | undefined, editorKey: string | undefined) =>
  `${elementId}-${editorKey}`;

function addEditorContextSuffix(context: EditorContext, defaultValue: string) {
  const value = context.editorKey || defaultValue;
  if (context.isFocusedForegroundElement) return `${value}-FOCUS`;
  return context.isModalView ? `${value}-MODAL` : value;
}

const getMainEditorIdForElement = (element: MaybeElement) =>
  getSpecificEditorId(getElementId(element), getElementType(element));

/** The key of the main editor. Of a clone give the rendered record: its own does not know the original's type. */
function getMainEditorKeyForElementType(element: MaybeElement): string {
  const elementType = getElementType(element) ?? ElementType.UNKNOWN_ELEMENT_TYPE;
  return getElementTypeDefinition(elementType)?.mainEditorKey ?? elementType;
}

export const getMainEditorId = (context: EditorContext) =>
  addEditorContextSuffix(context, getMainEditorIdForElement(context.element));

export const getMainEditorKey = (context: EditorContext) =>
  addEditorContextSuffix(context, getMainEditorKeyForElementType(context.element));

export const getMainEditor = (context: EditorContext) => ({
  editorId: getMainEditorId(context),
  editorKey: getMainEditorKey(context),
});

export const getCaptionEditorId = (context: EditorContext) =>
  addEditorContextSuffix(context, getSpecificEditorId(getElementId(context.element), CAPTION_EDITOR_KEY));

export const getCaptionEditorKey = (context: EditorContext) => addEditorContextSuffix(context, CAPTION_EDITOR_KEY);
