/*
 * An anchor that dispatches a step back in the routing.
 */
import { navigateBack } from '../../routing/routingActions.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { AnchorButton, type AnchorButtonProps } from './AnchorButton.tsx';

export function BackAnchorButton(props: AnchorButtonProps) {
  const dispatch = useAppDispatch();
  // Props come last, so a caller's onClickFn or className replaces the one given here.
  return <AnchorButton className="BackAnchorButton" onClickFn={() => dispatch(navigateBack())} {...props} />;
}
