import { isElementInTrash } from '#common/elements/utils/elementBranchUtils.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { getDecidingEntries } from '#common/permissions/boardSharing.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import {
  getGoverningBoards,
  getUserPermissionsForElement,
  type PermissionHolder,
} from '#common/permissions/permissionResolver.ts';
import { isAccessDenied, isFullAccess, isPublicAclId } from '#common/permissions/permissionUtil.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentBoardIdFromState } from '../../currentBoard/currentBoardIdSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUserId, getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import { getIsEditingDisabled } from '../../workspace/presentation/presentationSelector.ts';
import { isPublishPreviewModeEnabledSelector } from '../../workspace/preview/previewSelector.ts';

type ElementProps = { elementId?: string | null };

const getHeldTokens = (state: RootState) => state.get('permissions').get('tokens');
const getSignedInUserId = (state: RootState) => (getCurrentUserIsGuest(state) ? undefined : getCurrentUserId(state));

export const getPermissionRecords = (state: RootState) => state.get('permissions').get('records');

export const getPermissionTokens = createShallowSelector(getHeldTokens, (tokens) =>
  tokens.toList().map((held) => held.get('token')),
);

export const getPermissionToken = (state: RootState, { permissionId }: { permissionId?: string | null }) =>
  permissionId ? getHeldTokens(state).get(permissionId)?.get('token') : undefined;

/** The current user and their links, as the resolver takes them. */
export const getPermissionHolder = createShallowSelector(
  getSignedInUserId,
  getHeldTokens,
  (userId, tokens): PermissionHolder => ({
    userId,
    links: [...tokens.values()].map((held) => ({ aclId: held.get('aclId'), isLocked: held.get('isLocked') })),
  }),
);

/** The keys of access lists that give the current user rights. */
export const getAclIds = createShallowSelector(getPermissionHolder, ({ userId, links = [] }) => [
  ...(userId ? [userId] : []),
  ...links.filter((link) => !link.isLocked).map((link) => link.aclId),
]);

export const getElementPermissions = (state: RootState, { elementId }: ElementProps) =>
  getUserPermissionsForElement(getElements(state), elementId, getPermissionHolder(state));

export const makeElementPermissionsSelector = () =>
  createShallowSelector(
    getElements,
    (_state: RootState, props: ElementProps) => props.elementId,
    getPermissionHolder,
    getUserPermissionsForElement,
  );

/** The viewer's own value on the current board. */
export const getUnconstrainedPermissions = createShallowSelector(
  getElements,
  getCurrentBoardIdFromState,
  getPermissionHolder,
  getUserPermissionsForElement,
);

/** What the links that reach the current board give; reading, where there is none yet. */
const getVisitorPermissions = createShallowSelector(getElements, getCurrentBoardIdFromState, (elements, boardId) =>
  getDecidingEntries(getGoverningBoards((id) => elements.get(id), boardId))
    .filter(({ aclId }) => isPublicAclId(aclId))
    .reduce((all, { value }) => all | value, PERMISSION_VALUES.READ_ONLY),
);

/** In the publish preview, a value is no more than a visitor's. */
const limitToPreview = (state: RootState, own: number) =>
  isPublishPreviewModeEnabledSelector(state) && !isAccessDenied(own) ? own & getVisitorPermissions(state) : own;

/** True on a board that lies in the trash, be it by itself or with one of those above it. */
export const getIsCurrentBoardInTrash = createShallowSelector(
  getElements,
  getCurrentBoardIdFromState,
  isElementInTrash,
);

/** What lies in the trash can only be looked at until it is restored. */
const limitInTrash = (isInTrash: boolean, own: number) =>
  isInTrash && !isAccessDenied(own) ? PERMISSION_VALUES.READ_ONLY : own;

/** What the interface offers on an element, which may lie on another board than the one in view. */
export const getUsablePermissions = (state: RootState, props: ElementProps) =>
  limitInTrash(
    isElementInTrash(getElements(state), props.elementId),
    limitToPreview(state, getElementPermissions(state, props)),
  );

/** The value that governs the interface of the current board. What a link lets people change takes an account. */
export function getCurrentBoardPermissions(state: RootState) {
  const own = limitInTrash(getIsCurrentBoardInTrash(state), getUnconstrainedPermissions(state));
  const isReader = getIsEditingDisabled(state) || getCurrentUserIsGuest(state);
  if (isReader && !isAccessDenied(own)) return PERMISSION_VALUES.READ_ONLY;
  return limitToPreview(state, own);
}

/** The links through which the element or the boards above it were opened, nearest first. */
export function getReachingPermissionIds(state: RootState, { elementId }: ElementProps): string[] {
  const boardPermissionIds = state.get('permissions').get('boardPermissionIds');
  if (!elementId || boardPermissionIds.isEmpty()) return [];

  const elements = getElements(state);
  // The element's own id goes first: a link is known before its board is loaded.
  const ids = new Set([elementId, ...getGoverningBoards((id) => elements.get(id), elementId).map(getElementId)]);
  return [...ids].flatMap((id) => (id && boardPermissionIds.get(id)) || []);
}

export const getClosestPermissionId = (state: RootState, props: ElementProps): string | undefined =>
  getReachingPermissionIds(state, props)[0];

/** The id of the board's own active link, whether or not the user came through it. */
export const getElementPermissionId = (state: RootState, { elementId }: ElementProps) =>
  getPermissionRecords(state).findKey(
    (record) => record.get('boardId') === elementId && record.get('status') === 'ACTIVE',
  );

/** The permission id for the current board's address; none for a user to whom a link can add nothing. */
export function getBestUrlPermissionId(state: RootState) {
  const elementId = getCurrentBoardIdFromState(state);
  const permissionId = getClosestPermissionId(state, { elementId });
  if (!permissionId) return undefined;

  const ownValue = getUserPermissionsForElement(getElements(state), elementId, { userId: getSignedInUserId(state) });
  return isFullAccess(ownValue) ? undefined : permissionId;
}
