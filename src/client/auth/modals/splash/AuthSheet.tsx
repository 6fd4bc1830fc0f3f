import { Modal, type ModalProps } from '../../../components/modal/Modal.tsx';
import { navigateToUrl } from '../../../routing/navigationActions.ts';
import { ROUTE_PATHS } from '../../../routing/routePaths.ts';
import { useAppDispatch } from '../../../store/storeHooks.ts';
import { classNames } from '../../../utils/classNames.ts';

/** The sign-in screens on a phone or tablet, where there is always a way back: to the splash, if nowhere else. */
export function AuthSheet({ className, close, children }: Pick<ModalProps, 'className' | 'close' | 'children'>) {
  const dispatch = useAppDispatch();
  const closeToRoot = () => dispatch(navigateToUrl(ROUTE_PATHS.ROOT));

  return (
    <Modal className={classNames('AuthSheetContents', className)} overlay close={close ?? closeToRoot}>
      {children}
    </Modal>
  );
}
