import { compact, memoize, uniq } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { getUserIdFromAction } from '#common/actionUtils.ts';
import { LOGOUT } from '#common/auth/authConstants.ts';
import type { CommentChangeAction } from '#common/comments/commentActions.ts';
import { COMMENTS_ADD, COMMENTS_DELETE, COMMENTS_UPDATE } from '#common/comments/commentConstants.ts';
import type { ElementAction } from '#common/elements/elementActionTypes.ts';
import {
  ELEMENT_CREATE,
  ELEMENT_DELETE,
  ELEMENT_FORCE_LOAD,
  ELEMENT_MOVE_MULTI,
  ELEMENT_SET_TYPE,
  ELEMENT_UPDATE,
} from '#common/elements/elementConstants.ts';
import { ELEMENTS_DESELECT_ALL, ELEMENTS_DESELECTED, ELEMENTS_SELECTED } from '#common/elements/selectionConstants.ts';
import { getElementId, getElementType, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { validateElementTypeSavePermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { getGoverningBoards } from '#common/permissions/permissionResolver.ts';
import { USER_NAVIGATE, USER_NOTIFICATIONS_CHECKED, USER_QUICK_NOTES_CHECKED } from '#common/users/userConstants.ts';
import type { UserNavigateAction } from '#common/users/userNavigationActions.ts';
import {
  getLiveActivityChannel,
  getPersonalUserChannel,
  type SocketChannel,
} from '#common/utils/socket/socketChannels.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getElementPermissions } from '../permissions/permissionsSelector.ts';

type MaybeId = string | null | undefined;

type SelectionAction = {
  type: typeof ELEMENTS_SELECTED | typeof ELEMENTS_DESELECTED | typeof ELEMENTS_DESELECT_ALL;
  ids?: string[];
};
type PersonalAction = { type: typeof LOGOUT | typeof USER_NOTIFICATIONS_CHECKED | typeof USER_QUICK_NOTES_CHECKED };
type OutgoingAction = AppAction &
  (ElementAction | SelectionAction | CommentChangeAction | PersonalAction | UserNavigateAction) & {
    personal?: boolean;
  };

export const isSelectionAction = ({ type }: AppAction) =>
  [ELEMENTS_SELECTED, ELEMENTS_DESELECTED, ELEMENTS_DESELECT_ALL].includes(type);

/** Lookups that remember their answers: the members of a large batch ask for the same few boards. */
function createBoardLookups(state: RootState) {
  const elements = getElements(state);
  const find = (id: MaybeId) => (id ? elements.get(id) : undefined);
  const boardOf = memoize((id: MaybeId) => getElementId(getGoverningBoards(find, id)[0]));
  const getPermissions = memoize((elementId: MaybeId) => getElementPermissions(state, { elementId }));
  const maySave = (elementId: MaybeId, kind?: string) =>
    validateElementTypeSavePermission(getPermissions(elementId), kind);

  return {
    currentBoardId: getCurrentBoardId(state),
    /** The element itself when it is a board, else the nearest board above it. */
    boardOf,
    containing: (id: MaybeId) => boardOf(getParentId(find(id))),
    maySave,
    ifSavable(boardId: MaybeId, elementId: MaybeId, kind?: string) {
      const element = find(elementId);
      return element && maySave(boardId, kind ?? getElementType(element)) ? boardId : undefined;
    },
  };
}

function getCandidates(lookups: ReturnType<typeof createBoardLookups>, action: OutgoingAction): MaybeId[] {
  const { currentBoardId, boardOf, containing, maySave, ifSavable } = lookups;
  const userId = getUserIdFromAction(action);
  const personal = userId && getPersonalUserChannel(userId);

  switch (action.type) {
    case ELEMENT_CREATE:
      return [ifSavable(boardOf(action.location.parentId), action.id)];
    case ELEMENT_DELETE:
      return maySave(action.location.parentId, action.elementType) ? [boardOf(action.location.parentId)] : [];
    case ELEMENT_UPDATE:
      return action.updates.flatMap(({ id, cloneId = id, updateType }) =>
        [containing(cloneId), boardOf(cloneId)].map((boardId) => ifSavable(boardId, id, updateType)),
      );
    case ELEMENT_SET_TYPE:
    case ELEMENT_FORCE_LOAD:
      return [ifSavable(containing(action.id), action.id)];
    case ELEMENT_MOVE_MULTI:
      return action.moves.flatMap(({ id, location, from }) =>
        [location, from].map((place) => ifSavable(boardOf(place?.parentId), id)),
      );
    case ELEMENTS_DESELECTED:
    case ELEMENTS_DESELECT_ALL: {
      // The right to what was taken into hand may have ended meanwhile, and the others wait for it.
      const boardId = containing(action.ids?.[0]) ?? currentBoardId;
      return [boardId && getLiveActivityChannel(boardId)];
    }
    case ELEMENTS_SELECTED: {
      // Where one may only comment, a comment among them is enough.
      const id = action.ids?.find((each) => ifSavable(containing(each), each));
      const boardId = ifSavable(containing(id), id) ?? ifSavable(currentBoardId, currentBoardId);
      return [boardId && getLiveActivityChannel(boardId)];
    }
    case COMMENTS_ADD:
    case COMMENTS_UPDATE:
    case COMMENTS_DELETE:
      return [ifSavable(containing(action.threadId), action.threadId)];
    case LOGOUT:
    case USER_NOTIFICATIONS_CHECKED:
    case USER_QUICK_NOTES_CHECKED:
      return [personal];
    case USER_NAVIGATE:
      return [getLiveActivityChannel(action.newBoardId), action.userId];
    default:
      return [action.personal ? personal : userId];
  }
}

/**
 * Whom a prepared action concerns, by the state after it. The service works out the receivers for itself;
 * what counts here is that an action without any channel is one that this user may not send.
 */
export function getActionChannels(state: RootState, action: AppAction): SocketChannel[] {
  const lookups = createBoardLookups(state);
  return uniq(compact(flattenBatch(action).flatMap((member) => getCandidates(lookups, member as OutgoingAction))));
}
