import type { ComponentType, ReactNode, RefObject } from 'react';
import { getModalComponent } from '#common/elements/elementRegistry.ts';
import { getElementType } from '#common/elements/utils/elementPropertyUtils.ts';
import { isSkeleton } from '#common/elements/utils/elementTypeUtils.ts';
import type { ElementModalProps } from './elementModalSelector.ts';
import { ElementAccessDeniedModal } from './errorStates/ElementAccessDeniedModal.tsx';
import { ElementLoadFailureModal } from './errorStates/ElementLoadFailureModal.tsx';
import { NoModalComponentElementModal } from './errorStates/NoModalComponentElementModal.tsx';
import { NotFoundElementModal } from './errorStates/NotFoundElementModal.tsx';

/** What the `modalComponent` of an element type receives. A preview has no frame, and lacks the optional functions. */
export type ElementModalViewProps = ElementModalProps & {
  isModalView?: boolean;
  isPreview?: boolean;
  close?: () => void;
  /** A function put here runs before the modal closes, for example to save what was typed. */
  closeCallbackRef?: RefObject<(() => void) | null>;
  /** Draws what stands beside the modal's box, such as the arrows of a carousel. */
  setOutsideModalChildren?: (children: ReactNode) => void;
};

declare module '#common/elements/elementRegistry.ts' {
  interface ElementViewTypes {
    modal: ComponentType<ElementModalViewProps>;
  }
}

type ModalDisplayChoice = { DisplayElement: ComponentType<ElementModalViewProps>; isError: boolean };

/** The view of the modal. Nothing while the element is on its way. */
export function getModalDisplayElementComponent({
  element,
  isElementFetched,
  hasRequestFailed,
}: ElementModalProps): ModalDisplayChoice | undefined {
  if (!element && hasRequestFailed) return { DisplayElement: ElementLoadFailureModal, isError: true };
  if (!element) return isElementFetched ? { DisplayElement: NotFoundElementModal, isError: true } : undefined;
  if (isSkeleton(element)) return { DisplayElement: ElementAccessDeniedModal, isError: true };

  const View = getModalComponent(getElementType(element));
  return { DisplayElement: View ?? NoModalComponentElementModal, isError: !View };
}
