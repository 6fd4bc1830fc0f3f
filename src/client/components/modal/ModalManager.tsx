import { cloneElement, type ReactElement } from 'react';
import { returnToCurrentBoard } from '../../routing/navigationActions.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { TakesKeyboardContext } from '../../utils/keyboard/heldKeys.ts';
import { getIsLeaving, ModalTransitionContext } from './modalTransition.ts';

/** What a manager adds to the props of the modal that it shows. */
export type ManagedModalProps = { close?: () => void };

export type ModalManagerProps = {
  children?: ReactElement<object>;
  dispatchModalClose?: () => void;
  preventNavigationToBoard?: boolean;
  /** The modal does not answer the user, whose keys are not meant for it. */
  opensByItself?: boolean;
  /** Goes to the modal's frame. */
  className?: string;
};

export function ModalManager({ children, dispatchModalClose, className, ...props }: ModalManagerProps) {
  const dispatch = useAppDispatch();
  if (!children) return null;

  function close() {
    dispatchModalClose?.();
    if (!props.preventNavigationToBoard) dispatch(returnToCurrentBoard());
  }

  return (
    <ModalTransitionContext value={className}>
      <TakesKeyboardContext value={!props.opensByItself && !getIsLeaving(className)}>
        {cloneElement<ManagedModalProps>(children, { close })}
      </TakesKeyboardContext>
    </ModalTransitionContext>
  );
}
