import { useEffect } from 'react';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { hasCommandModifier } from '../../utils/keyboard/keyboardUtility.ts';
import { KEY_CODES } from '../../utils/keyboard/keyConstants.ts';
import { ModalManager, type ModalManagerProps } from './ModalManager.tsx';
import { modalClosed } from './modalActions.ts';

/** A modal without a route still closes on the ways of going back. */
export function NonRouteModalManager(props: Omit<ModalManagerProps, 'dispatchModalClose'>) {
  const dispatch = useAppDispatch();

  useEffect(() => {
    const close = () => dispatch(modalClosed());
    function handleKeyDown(event: KeyboardEvent) {
      if (event.keyCode !== KEY_CODES.OPEN_BRACKET || !hasCommandModifier(event)) return;
      event.preventDefault();
      event.stopPropagation();
      close();
    }

    window.addEventListener('keydown', handleKeyDown, true);
    window.addEventListener('popstate', close);
    return () => {
      window.removeEventListener('keydown', handleKeyDown, true);
      window.removeEventListener('popstate', close);
    };
  }, [dispatch]);

  return <ModalManager {...props} dispatchModalClose={() => dispatch(modalClosed())} />;
}
