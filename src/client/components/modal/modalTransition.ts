import { createContext, use } from 'react';
import { MODAL_TRANSITION } from './modalConstants.ts';

/** Carries the transition's classes from a manager, past the modal's own views, to its frame. */
export const ModalTransitionContext = createContext<string | undefined>(undefined);

export const getIsLeaving = (transitionClassName: string | undefined) =>
  !!transitionClassName?.includes(`${MODAL_TRANSITION.name}-leave`);

export function useModalTransition() {
  const transitionClassName = use(ModalTransitionContext);
  return { transitionClassName, isLeaving: getIsLeaving(transitionClassName) };
}
