import type { ExperimentId } from '#common/experiments/experimentsConstants.ts';
import type { UserSettings } from '#common/users/userModel.ts';
import { getUsedPlatforms, getUserSetting, isFeatureEnabledForUser } from '#common/users/utils/userPropertyUtils.ts';
import { length } from '#common/utils/immutableHelper.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { isPlatformIos } from '../platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '../platform/platformSelector.ts';
import type { RootState } from '../store/storeTypes.ts';

export const getCurrentUser = (state: RootState) => state.get('app').get('currentUser');

export const getCurrentUserId = (state: RootState) => getCurrentUser(state).get('_id');
export const getCurrentUserIsGuest = (state: RootState) => getCurrentUser(state).get('isGuest');

/** False for a guest, and for a signed-in user whose record has not arrived yet. */
export const isCurrentUserAvailable = (state: RootState) =>
  getCurrentUser(state).get('authenticated') && getCurrentUser(state).get('fetched');

export const getCurrentUserRole = (state: RootState) => getCurrentUser(state).get('role');
export const getCurrentUserEmail = (state: RootState) => getCurrentUser(state).get('email');
/** The address that takes the place of the present one once it is verified. */
export const getCurrentUserNewEmail = (state: RootState) => getCurrentUser(state).get('newEmail');
export const isCurrentUserEmailVerified = (state: RootState) => Boolean(getCurrentUser(state).get('isEmailVerified'));
export const getCurrentUserRootBoardId = (state: RootState) => getCurrentUser(state).get('rootBoardId');
export const getCurrentUserQuickNotesRootId = (state: RootState) => getCurrentUser(state).get('quickNotesRootId');
export const getCurrentUserEducation = (state: RootState) => getCurrentUser(state).get('education') ?? 0;
export const getLastCheckedQuickNotes = (state: RootState) => getCurrentUser(state).get('lastCheckedQuickNotes');

export const getInitialisationLastViewedBoardId = (state: RootState) =>
  getCurrentUser(state).get('initialisationLastViewedBoardId');

export const currentUserHasSegment = (state: RootState) =>
  length(getCurrentUser(state).get('segments')) > 0 || Boolean(getCurrentUser(state).get('userSegment'));

/** The platforms on which the user has made something. */
export const currentUserUsedPlatforms = (state: RootState) => getUsedPlatforms(getCurrentUser(state));

export const makeGetCurrentUserSetting = <Key extends keyof UserSettings>(key: Key) =>
  createShallowSelector(getCurrentUser, (user) => getUserSetting(user, key));

export const getLanguagePreference = makeGetCurrentUserSetting('languagePreference');

export const getIsFeatureEnabledForCurrentUser =
  (experimentId: ExperimentId, byDefault = false) =>
  (state: RootState) =>
    isFeatureEnabledForUser(experimentId, getCurrentUser(state), byDefault);

export const getUndoRedoButtonsSettingKey = (state: RootState) =>
  isPlatformIos(getPlatformDetailsSelector(state)) ? 'enableUndoRedoButtonsForIpad' : 'enableUndoRedoButtons';

export const isUndoRedoButtonsSettingEnabled = (state: RootState) =>
  !!getUserSetting(getCurrentUser(state), getUndoRedoButtonsSettingKey(state));
