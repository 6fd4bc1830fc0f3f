import { MonitoringActionType } from '#common/actions/actionTypes.ts';
import { LOGOUT } from '#common/auth/authConstants.ts';
import {
  COMMENTS_ADD,
  COMMENTS_DELETE,
  COMMENTS_TYPING_PING,
  COMMENTS_TYPING_STOP,
  COMMENTS_UPDATE,
} from '#common/comments/commentConstants.ts';
import type { ElementAction } from '#common/elements/elementActionTypes.ts';
import {
  ELEMENT_CONVERT_TO_CLONE,
  ELEMENT_CONVERT_TO_CLONE_REVERT,
  ELEMENT_CREATE,
  ELEMENT_DELETE,
  ELEMENT_DIFF_UPDATE,
  ELEMENT_DUPLICATE_CONTENTS,
  ELEMENT_FORCE_LOAD,
  ELEMENT_MOVE_AND_UPDATE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_SET_TYPE,
  ELEMENT_UPDATE,
  ELEMENT_UPDATE_ACL,
} from '#common/elements/elementConstants.ts';
import { ELEMENTS_RESET_SCORES } from '#common/elements/elementsConstants.ts';
import {
  ELEMENT_EDIT_COMPLETE,
  ELEMENT_EDIT_START,
  ELEMENTS_DESELECT_ALL,
  ELEMENTS_DESELECTED,
  ELEMENTS_FORCE_REMOTE_DESELECT,
  ELEMENTS_SELECTED,
} from '#common/elements/selectionConstants.ts';
import {
  BOARD_NOTIFICATION_PREFERENCES_SET,
  NOTIFICATIONS_MARK_ALL_SEEN,
  NOTIFICATIONS_MARK_ELEMENTS_SEEN,
  NOTIFICATIONS_MARK_OBSERVED,
  NOTIFICATIONS_MARK_SEEN,
  NOTIFICATIONS_REMOVE,
} from '#common/notifications/notificationConstants.ts';
import {
  USER_ACTIVITY_HEARTBEAT,
  USER_ENABLE_EXPERIMENT,
  USER_NAVIGATE,
  USER_NOTIFICATIONS_CHECKED,
  USER_QUICK_NOTES_CHECKED,
  USER_UPDATE,
} from '#common/users/userConstants.ts';
import { getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import { forbidden } from '../../http/refusals.ts';
import { lenient, record, shortText } from '../../parsers.ts';
import { handleCommentAdd, handleCommentDelete, handleCommentUpdate } from '../comments/commentHandlers.ts';
import { handleTypingPing, handleTypingStop } from '../comments/typingHandlers.ts';
import { handleDuplicateContents } from '../duplication/duplicationRoutes.ts';
import { handleCreate, handleDelete } from '../elementChanges/createAndDelete.ts';
import { handleMove, handleResetScores } from '../elementChanges/move.ts';
import { handleConvertToClone, handleRevertConvertToClone, handleSetType } from '../elementChanges/retype.ts';
import { handleDiffUpdate, handleForceLoad, handleMoveAndUpdate, handleUpdate } from '../elementChanges/update.ts';
import {
  handleMarkAllSeen,
  handleMarkElementsSeen,
  handleMarkObserved,
  handleMarkSeen,
  handleRemoveNotifications,
  handleSetBoardPreferences,
} from '../notifications/notificationHandlers.ts';
import { handleHeartbeat, handleNavigate } from '../presence/navigationHandlers.ts';
import {
  handleDeselect,
  handleDeselectAll,
  handleEditing,
  handleForceDeselect,
  handleSelect,
} from '../presence/selectionHandlers.ts';
import { handleChecked, handleLogout, handleUserUpdate } from '../users/userActionHandlers.ts';
import { type ActionHandler, toChannels } from './actionHandler.ts';
import { withoutEnvelope } from './envelope.ts';

const refuse: ActionHandler = () => {
  throw forbidden();
};

/** Short, or anybody could fill the disk with the log. */
const parseReport = lenient(record({ operation: lenient(shortText), actionType: lenient(shortText) }));

const handleLog: ActionHandler = (action, { session }) => {
  console.warn(`Report from a client of user ${session.userId}:`, parseReport(action.monitoring));
};

/** Nothing is stored, and nobody but the user hears of it. */
const passToOwnDevices: ActionHandler = (action, { session }) =>
  action.sync ? toChannels([getPersonalUserChannel(session.userId)], withoutEnvelope(action)) : undefined;

const ELEMENT_HANDLERS: Record<ElementAction['type'], ActionHandler> = {
  [ELEMENT_CREATE]: handleCreate,
  [ELEMENT_DELETE]: handleDelete,
  [ELEMENT_UPDATE]: handleUpdate,
  [ELEMENT_DIFF_UPDATE]: handleDiffUpdate,
  [ELEMENT_MOVE_MULTI]: handleMove,
  [ELEMENT_MOVE_AND_UPDATE]: handleMoveAndUpdate,
  [ELEMENTS_RESET_SCORES]: handleResetScores,
  [ELEMENT_SET_TYPE]: handleSetType,
  [ELEMENT_CONVERT_TO_CLONE]: handleConvertToClone,
  [ELEMENT_CONVERT_TO_CLONE_REVERT]: handleRevertConvertToClone,
  [ELEMENT_DUPLICATE_CONTENTS]: handleDuplicateContents,
  [ELEMENT_FORCE_LOAD]: handleForceLoad,
  [ELEMENT_UPDATE_ACL]: refuse,
};

const ACTION_HANDLERS = new Map<string, ActionHandler>([
  ...Object.entries(ELEMENT_HANDLERS),

  [ELEMENTS_SELECTED, handleSelect],
  [ELEMENTS_DESELECTED, handleDeselect],
  [ELEMENTS_DESELECT_ALL, handleDeselectAll],
  [ELEMENTS_FORCE_REMOTE_DESELECT, handleForceDeselect],
  [ELEMENT_EDIT_START, handleEditing],
  [ELEMENT_EDIT_COMPLETE, handleEditing],

  [COMMENTS_ADD, handleCommentAdd],
  [COMMENTS_UPDATE, handleCommentUpdate],
  [COMMENTS_DELETE, handleCommentDelete],
  [COMMENTS_TYPING_PING, handleTypingPing],
  [COMMENTS_TYPING_STOP, handleTypingStop],

  [USER_NAVIGATE, handleNavigate],
  [USER_ACTIVITY_HEARTBEAT, handleHeartbeat],
  [USER_UPDATE, handleUserUpdate],
  [USER_NOTIFICATIONS_CHECKED, handleChecked('lastCheckedNotifications')],
  [USER_QUICK_NOTES_CHECKED, handleChecked('lastCheckedQuickNotes')],
  [USER_ENABLE_EXPERIMENT, refuse],
  [LOGOUT, handleLogout],

  [NOTIFICATIONS_MARK_SEEN, handleMarkSeen],
  [NOTIFICATIONS_MARK_OBSERVED, handleMarkObserved],
  [NOTIFICATIONS_MARK_ALL_SEEN, handleMarkAllSeen],
  [NOTIFICATIONS_MARK_ELEMENTS_SEEN, handleMarkElementsSeen],
  [NOTIFICATIONS_REMOVE, handleRemoveNotifications],
  [BOARD_NOTIFICATION_PREFERENCES_SET, handleSetBoardPreferences],

  [MonitoringActionType.LOG, handleLog],
]);

export const ACTION_TYPES: readonly string[] = [...ACTION_HANDLERS.keys()];
export const getActionHandler = (type: string) => ACTION_HANDLERS.get(type) ?? passToOwnDevices;
