/*
 * Builds the actions that move the onboarding, and a thunk that records what the user has seen. A
 * goto is only a request: the middleware passes it to the engine, which picks the real step and
 * sends the set action that the reducer stores.
 */
import { markAsSeen } from '#common/users/userEducationUtil.ts';
import { withAnalytics } from '../../analytics/analyticsGateway.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { updateCurrentUser } from '../../user/currentUserActions.ts';
import { getCurrentUserEducation } from '../../user/currentUserSelector.ts';
import {
  ONBOARDING_ADD_LISTENER,
  ONBOARDING_FINISH,
  ONBOARDING_GOTO_STEP,
  ONBOARDING_REMOVE_LISTENER,
  ONBOARDING_SET_STEP,
  ONBOARDING_STEP_PASSED,
} from './onboardingConstants.ts';
import type { OnboardingListener, OnboardingStep, StepMeta } from './onboardingTypes.ts';

export const onboardingGotoStep = (step: string, meta?: StepMeta) =>
  ({ type: ONBOARDING_GOTO_STEP, step, stepMeta: meta }) as const;

/**
 * Takes the finished step, with detours followed and the tip's selector worked out.
 */
export const onboardingSetStep = (step: OnboardingStep) => ({ type: ONBOARDING_SET_STEP, step }) as const;

export const onboardingFinish = () => ({ type: ONBOARDING_FINISH }) as const;

export const onboardingAddListener = (listener: OnboardingListener) =>
  ({ type: ONBOARDING_ADD_LISTENER, listener }) as const;

export const onboardingRemoveListener = (listenerId: string) =>
  ({ type: ONBOARDING_REMOVE_LISTENER, listenerId }) as const;

/** This action changes no state: steps wait for it. */
export const onboardingStepPassed = (step: string) => ({ type: ONBOARDING_STEP_PASSED, step }) as const;

/**
 * Only what the reducer handles; goto and passed are left out.
 */
export type OnboardingAction = ReturnType<
  typeof onboardingSetStep | typeof onboardingFinish | typeof onboardingAddListener | typeof onboardingRemoveListener
>;

/**
 * The code may join several flags, as when the end of a tour also covers the table news.
 */
export const markEducationCodeAsSeen =
  (code: number): AppThunk =>
  (dispatch, getState) => {
    const education = markAsSeen(getCurrentUserEducation(getState()), code);
    dispatch(updateCurrentUser({ changes: { education }, personal: true }));
    withAnalytics(({ events }) => events.educationChanged(education));
  };
