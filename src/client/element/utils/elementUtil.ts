import { ELEMENT_DEFAULT_WIDTH, ELEMENT_MIN_EDITABLE_WIDTH } from '#common/elements/elementConstants.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { isElementInList } from '#common/elements/utils/elementLocationUtils.ts';
import { getWidth } from '#common/elements/utils/elementPropertyUtils.ts';
import { isInColumnList } from '#common/inList/inListUtils.ts';
import type { InListMode } from '#common/inList/listTypes.ts';
import { classNames } from '../../utils/classNames.ts';
import { getDomElementId } from '../../utils/dom/domUtil.ts';
import { gridPointsToPixels } from '../../utils/grid/gridUtils.ts';

/** The room in pixels for the borders of two cards that stand side by side. */
export const ELEMENT_CARD_CANVAS_INSET = 2;
const ELEMENT_CARD_COLUMN_INSET_GU = 2;

export const getEditorDomElementId = (elementId: string) => `${getDomElementId(elementId)}-editor`;

type CardWidthProps = {
  element?: MaybeElement;
  /** The size in grid units, while the element is being resized. */
  tempSize?: { width?: number };
  inList?: InListMode;
  parentWidthGU?: number;
};

export const getElementCardWidthGU = ({ element, tempSize, inList, parentWidthGU }: CardWidthProps) =>
  (isInColumnList(inList) ? parentWidthGU : tempSize?.width || getWidth(element)) || ELEMENT_DEFAULT_WIDTH;

export function getElementCardRenderedWidthPx(props: CardWidthProps & { gridSize: number }) {
  const width = getElementCardWidthGU(props);
  return isInColumnList(props.inList)
    ? gridPointsToPixels(width - ELEMENT_CARD_COLUMN_INSET_GU, props.gridSize)
    : gridPointsToPixels(width, props.gridSize) - ELEMENT_CARD_CANVAS_INSET;
}

export const getElementCardCropInset = (inList?: InListMode) =>
  isInColumnList(inList) ? 0 : ELEMENT_CARD_CANVAS_INSET;

/** A list is wide enough, and gives what stands in it its own width. */
export const isElementBelowEditableWidth = (props: CardWidthProps) =>
  !isElementInList(props.element) && getElementCardWidthGU(props) < ELEMENT_MIN_EDITABLE_WIDTH;

type StateFlag =
  | 'isEditing'
  | 'isEditable'
  | 'isSelected'
  | 'isSingleSelected'
  | 'isRemotelySelected'
  | 'isFocusedBackgroundElement'
  | 'isHovered'
  | 'canDrop'
  | 'isReplaceModeHovered'
  | 'isLocked'
  | 'isAttachingInside'
  | 'transparent'
  | 'isResizing';

export type ElementClassProps = CardWidthProps & Partial<Record<StateFlag, boolean>> & { className?: string };

/** Carries an element's state to the style sheets. The state decides its classes, whatever `extraClasses` says. */
export const elementClassNames = (
  baseClass: string,
  props: ElementClassProps,
  extraClasses?: Record<string, unknown>,
) =>
  classNames(baseClass, props.inList, props.className, {
    ...extraClasses,
    editing: props.isEditing,
    editable: props.isEditable,
    selected: props.isSelected,
    'being-focused': props.isFocusedBackgroundElement,
    'selected-single': props.isSingleSelected,
    'remote-selected': props.isRemotelySelected,
    'can-drop': (props.isHovered && props.canDrop) || props.isReplaceModeHovered,
    locked: props.isLocked,
    'attach-mode': props.isAttachingInside,
    transparent: props.transparent,
    resizing: props.isResizing,
    'focus-editing': props.isEditing,
    'minimum-width': isElementBelowEditableWidth(props),
    'element-in-list': props.inList,
  });
