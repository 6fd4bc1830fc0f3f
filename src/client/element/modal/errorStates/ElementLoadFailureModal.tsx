import { ErrorActions } from '#client/components/error/contents/errorContentParts.tsx';
import { getUrlPermissionId } from '#client/routing/routingSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { ignoreFetchFailure } from '#client/utils/services/http/asyncResource/asyncResource.ts';
import { fetchElementModalElementAndAncestors } from '../elementModalActions.ts';

export function ElementLoadFailureModal({ elementId }: { elementId: string }) {
  const dispatch = useAppDispatch();
  const permissionId = useAppSelector(getUrlPermissionId);
  const tryAgain = () =>
    dispatch(fetchElementModalElementAndAncestors(elementId, permissionId)).catch(ignoreFetchFailure);

  return (
    <div className="ElementLoadFailureModal">
      <h2>This element could not be loaded</h2>
      <p>Check your connection, or try again in a moment.</p>
      <ErrorActions actions={[{ text: 'Try again', func: tryAgain }]} />
    </div>
  );
}
