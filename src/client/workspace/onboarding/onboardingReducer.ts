/*
 * Holds the current step, or null between flows, and the listeners waiting for their cause. The
 * middleware reads both before each action to decide which of them to consult.
 */
import type { OnboardingAction } from './onboardingActions.ts';
import {
  ONBOARDING_ADD_LISTENER,
  ONBOARDING_FINISH,
  ONBOARDING_REMOVE_LISTENER,
  ONBOARDING_SET_STEP,
} from './onboardingConstants.ts';
import type { OnboardingListener, OnboardingStep } from './onboardingTypes.ts';

type OnboardingState = { currentStep: OnboardingStep | null; listeners: readonly OnboardingListener[] };

const INITIAL_STATE: OnboardingState = { currentStep: null, listeners: [] };

export function onboardingReducer(state: OnboardingState = INITIAL_STATE, action: OnboardingAction): OnboardingState {
  // Adding also filters by id first, so attaching again when a user is set anew replaces a
  // listener instead of doubling it.
  const listenersBut = (listenerId: string) => state.listeners.filter(({ id }) => id !== listenerId);

  switch (action.type) {
    case ONBOARDING_SET_STEP:
      return { ...state, currentStep: action.step };
    // The listeners stay, so explanations can still follow a finished tour.
    case ONBOARDING_FINISH:
      return { ...state, currentStep: null };
    case ONBOARDING_ADD_LISTENER:
      return { ...state, listeners: [...listenersBut(action.listener.id), action.listener] };
    case ONBOARDING_REMOVE_LISTENER:
      return { ...state, listeners: listenersBut(action.listenerId) };
    default:
      return state;
  }
}
