import { omit } from 'es-toolkit';
import { ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import { createServerVersionId } from '#common/elements/utils/elementVersionComparisonUtils.ts';
import {
  getIsPublicEditEnabled,
  getIsPublishedFeedbackEnabled,
  type PublicationFlags,
} from '#common/permissions/boardSharing.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import type { BoardPermission } from '#common/permissions/permissionModel.ts';
import { canSave } from '#common/permissions/permissionUtil.ts';
import type { ServiceContext } from '../../serviceContext.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';
import { createSecretId } from '../ids/idSource.ts';
import type { StoredPermission } from '../permissions/permissionStore.ts';
import { announceAcl, announceToReaders, turnAwayFormerReaders } from './announceAccess.ts';

type LinkSettings = { canEdit?: boolean; canComment?: boolean; passwordHash?: string | null; isReset?: boolean };

/** The next link is for looking and commenting as this one was, and has its password. */
const NOT_PUBLISHED = { published: false, publicEditEnabled: false, publishedPasswordProtected: false };

export const toBoardPermission = ({ passwordHash, ...link }: StoredPermission): BoardPermission => ({
  ...omit(link, ['passwordVersion']),
  passwordProtected: passwordHash !== null,
});

export const createLinkIds = () => ({ id: createSecretId(11), aclId: `p_${createSecretId(14)}` });

function getLinkValue(canEdit: boolean, canComment: boolean) {
  if (canEdit) return PERMISSION_VALUES.FULL_ACCESS;
  return canComment ? PERMISSION_VALUES.READ_AND_FEEDBACK : PERMISSION_VALUES.READ_ONLY;
}

/** Whether those who could edit by the former link no longer can. */
function endsEditing(former: StoredPermission | undefined, link: StoredPermission | undefined) {
  if (!former || !canSave(former.value)) return false;
  const hasNewPassword = link?.passwordHash !== null && link?.passwordHash !== former.passwordHash;
  return link?.id !== former.id || !canSave(link.value) || hasNewPassword;
}

/** The link's record, its entry in the access list and the board's flags change together. */
function replaceLink(
  context: ServiceContext,
  board: StoredElement,
  link: StoredPermission | undefined,
  changes: Partial<PublicationFlags>,
) {
  const { db, elements, permissions, chores } = context;
  const id = board._id;
  const former = permissions.getActiveOnBoard(id);
  const versionId = createServerVersionId(board.meta?.versionId);

  db.transaction(() => {
    if (former) permissions.save({ ...former, status: 'REVOKED' });
    if (link) permissions.save(link);
    elements.save({
      ...board,
      acl: { ...omit(board.acl ?? {}, former ? [former.aclId] : []), ...(link && { [link.aclId]: link.value }) },
      content: { ...board.content, ...changes },
      meta: { ...board.meta, versionId },
    });
    if (endsEditing(former, link)) chores.noteClones([id]);
    chores.noteClonesWithin(id);
  });

  announceAcl(context, id);
  const updates = [{ id, changes, meta: { versionId } }];
  announceToReaders(context, id, () => ({ type: ELEMENT_UPDATE, updates, silent: true }));
  turnAwayFormerReaders(context, id);
  void chores.workOff(context);
}

/** Publishes the board, or changes its link. What the settings do not name stays as it is, or was on the last link. */
export function saveLink(context: ServiceContext, board: StoredElement, settings: LinkSettings) {
  const former = context.permissions.getLastOnBoard(board._id);
  const {
    canEdit = getIsPublicEditEnabled(board),
    canComment = getIsPublishedFeedbackEnabled(board),
    passwordHash = former?.passwordHash ?? null,
  } = settings;

  const link: StoredPermission = {
    ...(former?.status === 'ACTIVE' && !settings.isReset ? former : createLinkIds()),
    boardId: board._id,
    value: getLinkValue(canEdit, canComment),
    status: 'ACTIVE',
    passwordHash,
    passwordVersion: (former?.passwordVersion ?? 0) + (settings.passwordHash === undefined ? 0 : 1),
  };
  replaceLink(context, board, link, {
    published: true,
    publicEditEnabled: canEdit,
    publishedFeedbackEnabled: canComment,
    publishedPasswordProtected: passwordHash !== null,
  });
  return toBoardPermission(link);
}

export const revokeLink = (context: ServiceContext, board: StoredElement) =>
  replaceLink(context, board, undefined, NOT_PUBLISHED);
