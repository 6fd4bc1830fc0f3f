import { openPopup } from '#client/components/popupPanel/popupActions.ts';
import { PopupId } from '#client/components/popupPanel/popupConstants.ts';
import { FINISH_STEP } from '../onboardingConstants.ts';
import type { OnboardingStepDefinition } from '../onboardingTypes.ts';

export const ONBOARDING_STEPS_PUSH_NOTIFICATIONS: OnboardingStepDefinition[] = [
  { id: 'open-suggest-push-popup', dispatch: () => openPopup(PopupId.PUSH_SUGGESTION), nextStep: () => FINISH_STEP },
];
