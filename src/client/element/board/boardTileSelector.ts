import type { MaybeElement } from '#common/elements/elementModel.ts';
import { isElementInTrash } from '#common/elements/utils/elementBranchUtils.ts';
import { getLinkedElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isAlias } from '#common/elements/utils/elementTypeUtils.ts';
import { isAccessDenied } from '#common/permissions/permissionUtil.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getElementPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { isBoardAccessDeniedError, isBoardGoneError } from './boardErrorUtils.ts';
import { getPhysicalBoardHasPasswordProtectedErrorSelector } from './boardPasswordProtectedSelector.ts';
import { getBoardResource } from './boardSelector.ts';

type TileProps = { element: MaybeElement };

type BoardBarrier = 'password' | 'denied' | 'deleted' | 'trashed';

/** What keeps the user out of the board that the tile stands for, or from working on it. */
export function getBoardBarrier(state: RootState, props: TileProps): BoardBarrier | undefined {
  const elementId = getLinkedElementId(props.element);
  // A board's own tile lies in the trash itself. Its shortcut can be anywhere.
  if (isAlias(props.element) && isElementInTrash(getElements(state), elementId)) return 'trashed';
  if (isBoardGoneError(getBoardResource(state, elementId)?.error)) return 'deleted';
  const isDenied =
    isBoardAccessDeniedError(getBoardResource(state, elementId)?.error) ||
    isAccessDenied(getElementPermissions(state, { elementId }));
  if (!isDenied) return undefined;
  return getPhysicalBoardHasPasswordProtectedErrorSelector(state, props) ? 'password' : 'denied';
}

/** Whether a count can be shown. Until its contents have come, every board would count as empty. */
export const getCanShowCount = (state: RootState, { element }: TileProps) =>
  Boolean(getBoardResource(state, getLinkedElementId(element))?.fetched);
