import { useEffect } from 'react';
import { sendAmplitudeEvent } from '../../analytics/analyticsGateway.ts';
import { AuthenticatedContainer } from '../../auth/AuthenticatedContainer.tsx';
import { localCacheForceClear } from '../../offline/cache/localCacheActions.ts';
import { navigateToRootWorkspace, redirectToBoard } from '../../routing/navigationActions.ts';
import { getLocationQuery } from '../../routing/routingSelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getCurrentUserRootBoardId, isCurrentUserAvailable } from '../../user/currentUserSelector.ts';
import { initialiseWorkspaceUser } from '../initialisation/workspaceInitialisationActions.ts';
import { onboardingFinish } from './onboardingActions.ts';
import { clearOnboardingProgressStep, getOnboardingProgressStep } from './onboardingProgressService.ts';

function UserRedirect({ redirect }: { redirect: AppThunk }) {
  const dispatch = useAppDispatch();
  const isUserAvailable = useAppSelector(isCurrentUserAvailable);

  useEffect(() => {
    dispatch(isUserAvailable ? redirect : initialiseWorkspaceUser());
  }, [dispatch, isUserAvailable, redirect]);

  return <AuthenticatedContainer />;
}

const goHomeWithQuery: AppThunk = (dispatch, getState) => {
  const boardId = getCurrentUserRootBoardId(getState());
  if (boardId) dispatch(redirectToBoard({ boardId, query: getLocationQuery(getState()) }));
};

const forgetProgressAndGoHome: AppThunk = (dispatch) => {
  const eventProperties = { onboardingStep: getOnboardingProgressStep() };
  sendAmplitudeEvent({ eventType: 'Used clear onboarding route', eventProperties });
  clearOnboardingProgressStep();
  dispatch(onboardingFinish());
  dispatch(localCacheForceClear());
  dispatch(navigateToRootWorkspace(true));
};

/** Begins the flow that the address names, on the home board. */
export const OnboardingUrlRedirect = () => <UserRedirect redirect={goHomeWithQuery} />;

export const OnboardingClearRedirect = () => <UserRedirect redirect={forgetProgressAndGoHome} />;
