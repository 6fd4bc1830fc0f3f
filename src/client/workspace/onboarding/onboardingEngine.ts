import { mapKeys, pickBy } from 'es-toolkit';
import {
  DEFAULT_USER_ONBOARDING,
  HAS_SEGMENT_USER_ONBOARDING,
  INVITED_USER_ONBOARDING,
  MOBILE_INVITED_USER_ONBOARDING,
  MOBILE_USER_ONBOARDING,
  ONBOARDING_EDUCATION_CODES,
  PUBLIC_EDIT_REGISTRATION_ONBOARDING,
  PUBLISH_FEEDBACK_REGISTRATION_ONBOARDING,
} from '#common/users/userEducationConstants.ts';
import { selectIsMobileAppMode } from '../../platform/platformSelector.ts';
import type { LocationQuery } from '../../routing/locationUtils.ts';
import { clearUrlFilterParams } from '../../routing/navigationActions.ts';
import { ROUTE_QUERY_KEYS } from '../../routing/routingConstants.ts';
import { getLocationQuery } from '../../routing/routingSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getCurrentUser, isCurrentUserAvailable } from '../../user/currentUserSelector.ts';
import { onboardingFinish, onboardingSetStep } from './onboardingActions.ts';
import { markTourAsSeen } from './onboardingFlowActions.ts';
import { clearOnboardingProgressStep, getOnboardingProgressStep } from './onboardingProgressService.ts';
import {
  getCurrentOnboardingStep,
  getCurrentOnboardingStepId,
  hasCurrentUserSeen,
  onboardingRouteFlowIdSelector,
} from './onboardingSelector.ts';
import type { OnboardingStep, StepMeta } from './onboardingTypes.ts';
import { ONBOARDING_STEPS } from './steps/onboardingStepsConfig.ts';

const { DESKTOP_ONBOARDING } = ONBOARDING_EDUCATION_CODES;

const FLOW_METADATA_PREFIX = 'data_';

/** The sign-up does not know in which layout the account will first be opened. */
const MOBILE_FLOWS: Record<string, string> = {
  [DEFAULT_USER_ONBOARDING]: MOBILE_USER_ONBOARDING,
  [HAS_SEGMENT_USER_ONBOARDING]: MOBILE_USER_ONBOARDING,
  [INVITED_USER_ONBOARDING]: MOBILE_INVITED_USER_ONBOARDING,
  [PUBLIC_EDIT_REGISTRATION_ONBOARDING]: MOBILE_USER_ONBOARDING,
  [PUBLISH_FEEDBACK_REGISTRATION_ONBOARDING]: MOBILE_USER_ONBOARDING,
};

/** The step at the end of all detours, with the target of its tip worked out. */
function selectStep(id: string, meta: StepMeta, state: RootState): OnboardingStep | undefined {
  const definition = ONBOARDING_STEPS.get(id);
  if (!definition) return undefined;
  const detourId = definition.detour?.(state);
  if (detourId) return selectStep(detourId, meta, state);

  const { tip, ...step } = definition;
  if (!tip) return step;
  const selector = typeof tip.selector === 'function' ? tip.selector(meta, state) : tip.selector;
  return { ...step, tip: { ...tip, selector } };
}

export const enterStep =
  (id: string, meta?: StepMeta): AppThunk =>
  (dispatch, getState) => {
    // The user may have signed out while the steps were loading.
    if (!isCurrentUserAvailable(getState())) return;

    const step = selectStep(id, meta, getState());
    if (!step) return void dispatch(onboardingFinish());
    if (step.id === getCurrentOnboardingStepId(getState())) return;

    dispatch(onboardingSetStep(step));
    if (step.dispatch) dispatch(step.dispatch(meta));
    step.callback?.();
  };

/** Of a burst of actions only the first leads on, and none revives a tour that was skipped meanwhile. */
export const leaveStep =
  (step: OnboardingStep, nextId: string, meta: StepMeta): AppThunk =>
  (dispatch, getState) => {
    if (getCurrentOnboardingStep(getState()) === step) dispatch(enterStep(nextId, meta));
  };

const startFlowOfAddress =
  (flowId: string, query: LocationQuery): AppThunk =>
  (dispatch) => {
    const metadata = pickBy(query, (_value, key) => key.startsWith(FLOW_METADATA_PREFIX));
    // A reload is to go on with the flow, and not to begin it again.
    dispatch(clearUrlFilterParams([ROUTE_QUERY_KEYS.ONBOARDING_FLOW, ...Object.keys(metadata)]));
    dispatch(
      enterStep(
        flowId,
        mapKeys(metadata, (_value, key) => key.slice(FLOW_METADATA_PREFIX.length)),
      ),
    );
  };

function getFlowOfAccount(state: RootState) {
  const flowId = getCurrentUser(state).get('onboarding');
  if (!flowId || hasCurrentUserSeen(state, DESKTOP_ONBOARDING)) return undefined;
  return (selectIsMobileAppMode(state) && MOBILE_FLOWS[flowId]) || flowId;
}

/** Starts the flow that the address names, else that of a new account, else goes on where the last visit ended. */
export const startOnboarding = (): AppThunk => (dispatch, getState) => {
  const state = getState();
  const addressFlowId = onboardingRouteFlowIdSelector(state);
  if (addressFlowId) {
    if (ONBOARDING_STEPS.has(addressFlowId))
      return dispatch(startFlowOfAddress(addressFlowId, getLocationQuery(state)));
    console.warn('Unable to find onboarding step', addressFlowId);
  }

  const stepId = getFlowOfAccount(state) ?? getOnboardingProgressStep();
  if (stepId && ONBOARDING_STEPS.has(stepId)) return dispatch(enterStep(stepId));

  // A tour that was left on another device, or by signing out, is over.
  clearOnboardingProgressStep();
  if (!hasCurrentUserSeen(state, DESKTOP_ONBOARDING)) dispatch(markTourAsSeen());
};
