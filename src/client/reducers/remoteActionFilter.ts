import type { AppAction } from '#common/actions/actionTypes.ts';
import { ELEMENT_DUPLICATION_COMPLETE, ELEMENT_DUPLICATION_PROCESSING } from '#common/elements/elementConstants.ts';
import {
  USER_ENABLE_EXPERIMENT,
  USER_NOTIFICATIONS_CHECKED,
  USER_QUICK_NOTES_CHECKED,
  USER_UPDATE,
} from '#common/users/userConstants.ts';
import { propIn } from '#common/utils/immutableHelper.ts';
import type { AppState } from './appReducer.ts';

const OWN_ACCOUNT_TYPES = new Set([
  USER_UPDATE,
  USER_ENABLE_EXPERIMENT,
  USER_NOTIFICATIONS_CHECKED,
  USER_QUICK_NOTES_CHECKED,
]);

const DUPLICATION_PROGRESS_TYPES = new Set([ELEMENT_DUPLICATION_PROCESSING, ELEMENT_DUPLICATION_COMPLETE]);

/** Of what the service sends, only changes to the user's own account and the progress of copies concern `app`. */
export const reachesAppSlices = ({ type, remote, userId }: AppAction, state: AppState): boolean =>
  !remote ||
  DUPLICATION_PROGRESS_TYPES.has(type) ||
  (OWN_ACCOUNT_TYPES.has(type) && userId === propIn(['currentUser', '_id'], state));
