import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getAcl, getContentField } from '#common/elements/utils/elementPropertyUtils.ts';
import { canRead, isOwner, isPublicAclId } from '#common/permissions/permissionUtil.ts';

/** The side, in grid units, of an icon whose marks have their full size. */
export const BOARD_ICON_SIZE = 7.2;

export const getMarkStyle = (iconSize: number) => ({ fontSize: `${iconSize / BOARD_ICON_SIZE}em` });

export const isBoardPublished = (board: MaybeElement) => Boolean(getContentField(board, 'published'));

/** Whether the board itself lets in somebody besides its owner. */
export const isBoardShared = (board: MaybeElement) =>
  Object.entries(getAcl(board) ?? {}).some(([id, value]) => !isPublicAclId(id) && canRead(value) && !isOwner(value));
