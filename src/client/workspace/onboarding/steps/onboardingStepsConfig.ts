import type { OnboardingStepDefinition } from '../onboardingTypes.ts';
import { ONBOARDING_STEPS_PUSH_NOTIFICATIONS } from './onboardingPushNotificationsConfig.ts';
import { ONBOARDING_STEPS_EXPLANATIONS } from './onboardingStepsExplanations.tsx';
import { ONBOARDING_STEPS_FEATURE_ANNOUNCEMENTS } from './onboardingStepsFeatureAnnouncements.ts';
import { ONBOARING_STEPS_INTRO_DEFAULT } from './onboardingStepsIntroDefault.tsx';
import { ONBOARDING_STEPS_INTRO_INVITED } from './onboardingStepsIntroInvited.tsx';
import { ONBOARDING_STEPS_INTRO_INVITED_MOBILE_MODERN } from './onboardingStepsIntroInvitedMobileModern.tsx';
import { ONBOARDING_STEPS_INTRO_MOBILE } from './onboardingStepsIntroMobile.tsx';
import { SECOND_SESSION_STEPS_CONFIG } from './onboardingStepsSecondSession.ts';

export const ONBOARDING_STEPS: ReadonlyMap<string, OnboardingStepDefinition> = new Map(
  [
    ...ONBOARING_STEPS_INTRO_DEFAULT,
    ...ONBOARDING_STEPS_INTRO_INVITED,
    ...ONBOARDING_STEPS_INTRO_MOBILE,
    ...ONBOARDING_STEPS_INTRO_INVITED_MOBILE_MODERN,
    ...ONBOARDING_STEPS_EXPLANATIONS,
    ...ONBOARDING_STEPS_FEATURE_ANNOUNCEMENTS,
    ...ONBOARDING_STEPS_PUSH_NOTIFICATIONS,
    ...SECOND_SESSION_STEPS_CONFIG,
  ].map((step) => [step.id, step]),
);
