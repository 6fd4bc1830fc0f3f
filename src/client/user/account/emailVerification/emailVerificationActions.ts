import { navigateToLogin, navigateToRootWorkspace } from '../../../routing/navigationActions.ts';
import type { AppThunk } from '../../../store/storeTypes.ts';
import { getCurrentUserIsGuest } from '../../currentUserSelector.ts';

export const leaveVerificationResult = (): AppThunk => (dispatch, getState) =>
  dispatch(getCurrentUserIsGuest(getState()) ? navigateToLogin() : navigateToRootWorkspace());
