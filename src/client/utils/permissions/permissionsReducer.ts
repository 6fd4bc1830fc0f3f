import { Map as ImMap, type MapOf } from 'immutable';
import type { ElementCreateAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_CREATE } from '#common/elements/elementConstants.ts';
import type { ElementLike } from '#common/elements/elementModel.ts';
import { ELEMENTS_LOAD } from '#common/elements/elementsConstants.ts';
import { getContent } from '#common/elements/utils/elementPropertyUtils.ts';
import { isAlias } from '#common/elements/utils/elementTypeUtils.ts';
import type { BoardPermission } from '#common/permissions/permissionModel.ts';
import type { ElementsLoadAction } from '../../element/actions/elementLoadActions.ts';
import type { PermissionsAction, setPermissionToken } from './permissionsActions.ts';
import {
  BOARD_PERMISSION_LOAD,
  PERMISSION_ID_ASSOCIATE_TO_BOARD,
  PERMISSION_TOKEN_SET,
} from './permissionsConstants.ts';
import { readPermissionToken } from './permissionTokenUtils.ts';

type HeldToken = { token: string; aclId: string; isLocked: boolean };

type PermissionsState = MapOf<{
  /** By permission id. */
  tokens: ImMap<string, MapOf<HeldToken>>;
  /** Board id to the permission id of the link through which the board was opened. */
  boardPermissionIds: ImMap<string, string>;
  /** The links of boards, as their sharing settings show them, by permission id. */
  records: ImMap<string, MapOf<BoardPermission>>;
}>;

const initialState: PermissionsState = ImMap({
  tokens: ImMap<string, MapOf<HeldToken>>(),
  boardPermissionIds: ImMap<string, string>(),
  records: ImMap<string, MapOf<BoardPermission>>(),
});

const associate = (state: PermissionsState, boardId: string, permissionId: string) =>
  state.update('boardPermissionIds', (ids) => ids.set(boardId, permissionId));

function addToken(state: PermissionsState, { token, passwordProtected }: ReturnType<typeof setPermissionToken>) {
  const claims = readPermissionToken(token);
  if (!claims) return state;

  const { permissionId, aclId, boardId, passwordVersion } = claims;
  const isLocked = Boolean(passwordProtected) && passwordVersion === undefined;
  // Following a link again must not ask for its password again.
  if (isLocked && state.get('tokens').has(permissionId)) return state;

  const nextState = state.update('tokens', (tokens) => tokens.set(permissionId, ImMap({ token, aclId, isLocked })));
  return state.get('boardPermissionIds').has(boardId) ? nextState : associate(nextState, boardId, permissionId);
}

/** An alias may carry the link by which its board was reached. A link that is known already holds over it. */
function addAliasLink(state: PermissionsState, element: ElementLike) {
  const { linkTo, permissionId } = (isAlias(element) && getContent(element)) || {};
  if (!linkTo || !permissionId || state.get('boardPermissionIds').has(linkTo)) return state;
  return associate(state, linkTo, permissionId);
}

/** A board has one link at most. */
const replaceBoardLink = (state: PermissionsState, permission: BoardPermission) =>
  state.update('records', (records) =>
    records.filter((record) => record.get('boardId') !== permission.boardId).set(permission.id, ImMap(permission)),
  );

export function permissionsReducer(
  state = initialState,
  action: PermissionsAction | ElementsLoadAction | ElementCreateAction,
): PermissionsState {
  switch (action.type) {
    case PERMISSION_TOKEN_SET:
      return addToken(state, action);
    case PERMISSION_ID_ASSOCIATE_TO_BOARD:
      return associate(state, action.boardId, action.permissionId);
    case ELEMENTS_LOAD:
      return Object.values(action.elements).reduce(addAliasLink, state);
    case ELEMENT_CREATE:
      return addAliasLink(state, action);
    case BOARD_PERMISSION_LOAD:
      return action.permissions.reduce(replaceBoardLink, state);
    default:
      return state;
  }
}
