import { navigateToLogin, navigateToRootWorkspace } from '#client/routing/navigationActions.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { getCurrentUserIsGuest } from '../../currentUserSelector.ts';

export const leaveVerificationResult = (): AppThunk => (dispatch, getState) =>
  dispatch(getCurrentUserIsGuest(getState()) ? navigateToLogin() : navigateToRootWorkspace());
