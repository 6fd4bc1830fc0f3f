import { NativeTypes } from 'react-dnd-html5-backend';
import { ELEMENT_DND_TYPE } from '#common/elements/elementConstants.ts';

export type DragType = string | symbol | null;

/** While a drag of one of these types runs, the workspace carries the class `workspace-dragging-<suffix>`. */
export const DRAG_TYPE_CLASS_SUFFIXES: Readonly<Record<string, string>> = {
  [ELEMENT_DND_TYPE]: 'element',
  [NativeTypes.FILE]: 'file',
};
