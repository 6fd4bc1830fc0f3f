import { useEffect } from 'react';
import { LinkButton } from '../../../components/buttons/LinkButton.tsx';
import { takeOverElement } from '../../../remoteActivity/remoteActivityActions.ts';
import { getRemoteHolderId } from '../../../remoteActivity/remoteSelectedElementsSelector.ts';
import { useAppDispatch, useAppSelector } from '../../../store/storeHooks.ts';
import { getCurrentUserId } from '../../../user/currentUserSelector.ts';
import { forgetTaking } from '../../editing/currentlyEditingActions.ts';

/** Covers a document that is left to whoever is at work on it, maybe this user in another window. */
export function HeldDocumentNotice({ elementId }: { elementId: string }) {
  const dispatch = useAppDispatch();
  const isOwn = useAppSelector((state) => getRemoteHolderId(state, elementId) === getCurrentUserId(state));

  useEffect(() => () => dispatch(forgetTaking(elementId)), [dispatch, elementId]);

  return (
    <p className="document-modal-notice" role="status">
      {isOwn ? 'You are working on this document in another window. ' : 'Someone else is working on this document. '}
      <LinkButton onClickFn={() => dispatch(takeOverElement(elementId))}>Take over</LinkButton>
    </p>
  );
}
