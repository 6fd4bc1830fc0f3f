import { CONTACT_SUPPORT_LINK } from '../../analytics/supportChat/contactSupportLink.ts';
import { navigateToRootWorkspace } from '../../routing/navigationActions.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { FullScreenErrorModal } from '../modal/FullScreenErrorModal.tsx';
import type { ModalLinkAction } from '../modal/ModalActionsList.tsx';
import { AccountActions, ErrorCode } from './contents/errorContentParts.tsx';

type GenericErrorModalProps = {
  error?: { code?: string; message?: string; description?: string };
  showActions?: boolean;
  /** Offered before the other actions. */
  retry?: ModalLinkAction;
  close?: () => void;
};

const DEFAULT_DESCRIPTION =
  "We apologise for the inconvenience and we're working hard to fix it.  Please try again later.";

export function GenericErrorModal({ error, showActions, retry, close }: GenericErrorModalProps) {
  const dispatch = useAppDispatch();
  const goHome = { text: 'Return to your workspace', func: () => dispatch(navigateToRootWorkspace()) };

  return (
    <FullScreenErrorModal close={close}>
      <h2>{error?.message || 'Something went wrong'}</h2>
      <p>{error?.description || DEFAULT_DESCRIPTION}</p>
      {showActions && <AccountActions first={retry} forUser={goHome} />}
      <div className="section">
        Need help? <a {...CONTACT_SUPPORT_LINK}>Contact support</a>
        <ErrorCode code={error?.code} />
      </div>
    </FullScreenErrorModal>
  );
}
