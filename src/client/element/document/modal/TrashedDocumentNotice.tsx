import { LinkButton } from '#client/components/buttons/LinkButton.tsx';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { isElementInTrash } from '#common/elements/utils/elementBranchUtils.ts';
import { getRestorableId, restoreElement } from '../../actions/elementRestoreActions.ts';
import { getElements } from '../../selectors/elementSelector.ts';

/** Somebody may throw a document away while it is open here, by itself or with its board. It can still be read. */
export function TrashedDocumentNotice({ elementId }: { elementId: string }) {
  const dispatch = useAppDispatch();
  const isInTrash = useAppSelector((state) => isElementInTrash(getElements(state), elementId));
  const trashedId = useAppSelector((state) => getRestorableId(state, elementId));
  if (!isInTrash) return null;

  return (
    <p className="element-modal-notice" role="status">
      This document is in the trash.{' '}
      {trashedId && <LinkButton onClickFn={() => dispatch(restoreElement(trashedId))}>Restore</LinkButton>}
    </p>
  );
}
