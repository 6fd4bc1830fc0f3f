import { isCurrentBoardFetched } from '#client/element/board/boardSelector.ts';
import { isCurrentlyEditing } from '#client/element/editing/currentlyEditingSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getCurrentBoardPermissions } from '#client/utils/permissions/permissionsSelector.ts';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { isAction } from '#common/actionUtils.ts';
import { canGiveFeedback, canWrite } from '#common/permissions/permissionUtil.ts';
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
const MOBILE_DONE = 'qx-5-intro-done';
export const MOBILE_ADD_CONTENT = 'qx-1-add-content';

export const NEW_ELEMENT_BUTTON = '#mobile-new-element-button';

const opensCreationTools = (action: AppAction) =>
  isAction<ReturnType<typeof currentToolbarUpdated>>(action, CURRENT_TOOLBAR_UPDATED) &&
  action.currentToolbar?.type === ToolbarListType.CREATE_ELEMENT;

function mayOnlyRead(state: RootState) {
  const permissions = getCurrentBoardPermissions(state);
  return isCurrentBoardFetched(state) && !canWrite(permissions) && !canGiveFeedback(permissions);
}

/** The tip on the button has done its work once the user is writing, and has none where nothing may be added. */
export const leaveNewElementTip = (action: AppAction, state: RootState) =>
  (opensCreationTools(action) || isCurrentlyEditing(state) || mayOnlyRead(state)) && MOBILE_DONE;

/** Whoever has signed up on a shared board may only be allowed to comment there. */
const getNewElementHint = (state: RootState) =>
  canWrite(getCurrentBoardPermissions(state))
    ? 'Tap to add a note, a picture or a whole new board.'
    : 'Tap, then drag a comment onto the board, or onto one of its cards.';

const NewElementTip = () => (
  <OnboardingTooltipContent
    message="Everything starts here"
    hint={useAppSelector(getNewElementHint)}
    gotoStep={MOBILE_DONE}
  />
);

/** A phone has no room for a tour: one tip shows where everything begins. */
export const ONBOARDING_STEPS_INTRO_MOBILE: OnboardingStepDefinition[] = [
  createEntryStep(MOBILE_USER_ONBOARDING, MOBILE_SEGMENT_PICKER),
  createEntryStep(MOBILE_LEGACY_USER_ONBOARDING_DEPRECATED, MOBILE_SEGMENT_PICKER),
  createSegmentPickerStep(MOBILE_SEGMENT_PICKER, MOBILE_ADD_CONTENT),
  {
    id: MOBILE_ADD_CONTENT,
    dispatch: markTourAsSeen,
    callback: clearOnboardingProgressStep,
    tip: {
      selector: NEW_ELEMENT_BUTTON,
      position: 'top',
      delay: 300,
      component: NewElementTip,
    },
    nextStep: leaveNewElementTip,
  },
  { id: MOBILE_DONE, detour: () => FINISH_STEP },
];
