/*
 * Watches the actions on their way through the store and turns them into onboarding steps. A new
 * user or a restored store attaches listeners, a goto enters a step, a current step is asked where
 * an action leads, and without one the listeners are tested. An action that the current step
 * disables is kept from the reducers.
 */
import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import { ELECTRON_STORE_REHYDRATED } from '#common/electron/electronConstants.ts';
import type { AppMiddleware, AppMiddlewareApi, RootState } from '../../store/storeTypes.ts';
import { CURRENT_USER_SET } from '../../user/currentUserConstants.ts';
import { isCurrentUserAvailable } from '../../user/currentUserSelector.ts';
import {
  markEducationCodeAsSeen,
  onboardingAddListener,
  onboardingGotoStep,
  onboardingRemoveListener,
} from './onboardingActions.ts';
import { ONBOARDING_GOTO_STEP } from './onboardingConstants.ts';
import { ONBOARDING_LISTENERS } from './onboardingListeners.ts';
import { getCurrentOnboardingStep, getOnboardingListeners, hasCurrentUserSeen } from './onboardingSelector.ts';
import type { OnboardingStep } from './onboardingTypes.ts';
import { withOnboardingEngine } from './withOnboardingEngine.ts';

function attachListeners({ dispatch, getState }: AppMiddlewareApi) {
  const state = getState();
  if (!isCurrentUserAvailable(state)) return;
  for (const listener of ONBOARDING_LISTENERS) {
    // A listener without an attachment predicate is due as long as its code is unseen.
    const isDue = !hasCurrentUserSeen(state, listener.educationCode) && (listener.attachmentPredicate?.(state) ?? true);
    if (isDue) dispatch(onboardingAddListener(listener));
  }
}

function testListeners({ dispatch }: AppMiddlewareApi, action: AppAction, before: RootState) {
  const listeners = getOnboardingListeners(before);
  // Only the user's own fresh doings count, and the flags are read from the batch as a whole.
  if (listeners.length === 0 || action.remote || action.isUndo || action.isRedo) return;

  const members = flattenBatch(action);
  for (const { id, predicate, educationCode, gotoStep } of listeners) {
    const cause = members.find((member) => predicate(member, before));
    // The code may have been seen since the listener was attached, here or on another device.
    if (!cause || hasCurrentUserSeen(before, educationCode)) continue;
    // Removal comes first, because the dispatches below pass through this middleware again. The
    // return lets one action start one explanation at most.
    dispatch(onboardingRemoveListener(id));
    dispatch(onboardingGotoStep(gotoStep, cause));
    dispatch(markEducationCodeAsSeen(educationCode));
    return;
  }
}

function isDropped(action: AppAction, step: OnboardingStep | null) {
  const disabledTypes = step?.disable?.actions;
  // What the service or the shell has applied already must arrive here too.
  if (!disabledTypes || action.remote || action.mainProcess) return false;
  return flattenBatch(action).some(({ type }) => disabledTypes.includes(type));
}

export const onboardingMiddleware: AppMiddleware = (store) => (next) => (action) => {
  // Taken before the reducers run, so that predicates and nextStep judge the action by the state
  // it met.
  const before = store.getState();
  const step = getCurrentOnboardingStep(before);
  // A dropped action is still shown to the step below, and its dispatch returns null.
  const result = isDropped(action, step) ? null : next(action);

  if (action.type === CURRENT_USER_SET || action.type === ELECTRON_STORE_REHYDRATED) {
    attachListeners(store);
  } else if (isAction<ReturnType<typeof onboardingGotoStep>>(action, ONBOARDING_GOTO_STEP)) {
    withOnboardingEngine(({ enterStep }) => store.dispatch(enterStep(action.step, action.stepMeta)));
  } else if (step) {
    // The step's own answer wins; a detour is looked up in the state after the action.
    const nextId = step.nextStep?.(action, before) || step.detour?.(store.getState());
    // The step goes along so that leaveStep can tell whether it is still the current one when the
    // engine is ready.
    if (nextId) withOnboardingEngine(({ leaveStep }) => store.dispatch(leaveStep(step, nextId, action)));
  } else {
    testListeners(store, action, before);
  }
  return result;
};
