import type { AppAction } from '#common/actions/actionTypes.ts';
import { isAction } from '#common/actionUtils.ts';
import {
  MOBILE_LEGACY_USER_ONBOARDING_DEPRECATED,
  MOBILE_USER_ONBOARDING,
} from '#common/users/userEducationConstants.ts';
import { CURRENT_TOOLBAR_UPDATED, type currentToolbarUpdated } from '../../toolbar/toolbarActions.ts';
import { ToolbarListType } from '../../toolbar/toolbarTypes.ts';
import { FINISH_STEP } from '../onboardingConstants.ts';
import { markTourAsSeen } from '../onboardingFlowActions.ts';
import { clearOnboardingProgressStep } from '../onboardingProgressService.ts';
import type { OnboardingStepDefinition } from '../onboardingTypes.ts';
import { OnboardingTooltipContent } from '../tooltips/OnboardingTooltipContents.tsx';
import { createEntryStep, createSegmentPickerStep } from './onboardingStepsUtils.ts';

export const MOBILE_SEGMENT_PICKER = 'qx-segment-picker';
export const MOBILE_DONE = 'qx-5-intro-done';
const ADD_CONTENT = 'qx-1-add-content';

export const NEW_ELEMENT_BUTTON = '#mobile-new-element-button';

export const opensCreationTools = (action: AppAction) =>
  isAction<ReturnType<typeof currentToolbarUpdated>>(action, CURRENT_TOOLBAR_UPDATED) &&
  action.currentToolbar?.type === ToolbarListType.CREATE_ELEMENT;

/** A phone has no room for a tour: one tip shows where everything begins. */
export const ONBOARDING_STEPS_INTRO_MOBILE: OnboardingStepDefinition[] = [
  createEntryStep(MOBILE_USER_ONBOARDING, MOBILE_SEGMENT_PICKER),
  createEntryStep(MOBILE_LEGACY_USER_ONBOARDING_DEPRECATED, MOBILE_SEGMENT_PICKER),
  createSegmentPickerStep(MOBILE_SEGMENT_PICKER, ADD_CONTENT),
  {
    id: ADD_CONTENT,
    dispatch: markTourAsSeen,
    callback: clearOnboardingProgressStep,
    tip: {
      selector: NEW_ELEMENT_BUTTON,
      position: 'top',
      delay: 300,
      component: () => (
        <OnboardingTooltipContent
          message="Everything starts here"
          hint="Tap to add a note, a picture or a whole new board."
          gotoStep={MOBILE_DONE}
        />
      ),
    },
    nextStep: (action) => opensCreationTools(action) && MOBILE_DONE,
  },
  { id: MOBILE_DONE, detour: () => FINISH_STEP },
];
