/*
 * A full-screen notice for errors that may come with a code, a message and a description, each of
 * them optional. It fills the gaps with general wording and, if asked, offers actions ahead of the
 * support section.
 */
import { navigateToRootWorkspace } from '../../routing/navigationActions.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { FullScreenErrorModal } from '../modal/FullScreenErrorModal.tsx';
import type { ModalLinkAction } from '../modal/ModalActionsList.tsx';
import { AccountActions, ErrorCode, SupportSection } from './contents/errorContentParts.tsx';

type GenericErrorModalProps = {
  error?: { code?: string; message?: string; description?: string };
  /**
   * Without it `retry` is not offered either, as both belong to the same list.
   */
  showActions?: boolean;
  /** Offered before the other actions. */
  retry?: ModalLinkAction;
  /**
   * Handed to the modal as it is, even when undefined.
   */
  close?: () => void;
};

const DEFAULT_DESCRIPTION =
  "We apologise for the inconvenience and we're working hard to fix it.  Please try again later.";

/**
 * The texts fall back with `||` rather than `??`, so an empty message or description is replaced
 * too.
 */
export function GenericErrorModal({ error, showActions, retry, close }: GenericErrorModalProps) {
  const dispatch = useAppDispatch();
  const goHome = { text: 'Return to your workspace', func: () => dispatch(navigateToRootWorkspace()) };

  return (
    <FullScreenErrorModal close={close}>
      <h2>{error?.message || 'Something went wrong'}</h2>
      <p>{error?.description || DEFAULT_DESCRIPTION}</p>
      {showActions && <AccountActions first={retry} forUser={goHome} />}
      <SupportSection />
      <ErrorCode code={error?.code} />
    </FullScreenErrorModal>
  );
}
