import type { ComponentType, ReactNode, Ref } from 'react';
import type { ElementCreationSource } from '#common/elements/elementConstants.ts';
import type { ElementLocation, ImQVElement } from '#common/elements/elementModel.ts';
import type { InListMode } from '#common/inList/listTypes.ts';
import type { DropMonitor } from '../element/dnd/dndTypes.ts';
import type { ElementProps } from '../element/Element.tsx';
import type { ListPlaceholders } from '../element/elementPlaceholder/listPlaceholders.ts';
import type { ElementPlacementProps } from '../element/elementViewTypes.ts';

/** What every child of a list is given. */
export type ListElementProps = Omit<ElementPlacementProps, 'elementId' | 'currentBoardId' | 'inList'> & {
  /** Takes the place of the generic element view. */
  ElementComponent?: ComponentType<ElementProps>;
};

export type ListProps = {
  /** The parent of the children: a column, a to-do list, or a board for its inbox. */
  listId: string;
  /** The children to draw now, in their order. */
  childElementIds: readonly string[];
  currentBoardId: string;
  inListClass: InListMode;
  listElementProps: ListElementProps;
  /** Read-only: nothing below applies but `listStartChild` and `listContainerRef`. */
  isPresentational?: boolean;
  listStartChild?: ReactNode;
  listContainerRef?: Ref<HTMLDivElement>;
  isEditable?: boolean;
  /** The column, to-do list or to-do to which the list belongs. */
  element?: ImQVElement;
  listCanDropFn?: (props: ListProps, monitor: DropMonitor) => boolean;
  /** Shows the drop place also where the dragged element stands already. */
  showPlaceholderForDraggedElement?: boolean;
  /** What the list shows while it is empty. */
  placeholderComponent?: ReactNode;
  /** With these, children far from view are not drawn. */
  placeholders?: ListPlaceholders;
  /** Called for a double click between or below the children. */
  createShortcutCard?: (card: { location: ElementLocation; creationSource: ElementCreationSource }) => void;
};
