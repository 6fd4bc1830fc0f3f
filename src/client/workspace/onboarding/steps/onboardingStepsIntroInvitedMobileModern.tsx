import { sendAmplitudeEvent } from '#client/analytics/analyticsGateway.ts';
import { CURRENT_BOARD_ID_SET } from '#client/currentBoard/currentBoardIdConstants.ts';
import { DRAG_END, DRAG_START } from '#client/utils/dnd/draggingConstants.ts';
import { ELEMENT_CREATE } from '#common/elements/elementConstants.ts';
import { isAlias } from '#common/elements/utils/elementTypeUtils.ts';
import { MOBILE_INVITED_USER_ONBOARDING } from '#common/users/userEducationConstants.ts';
import { markTourAsSeen } from '../onboardingFlowActions.ts';
import { setOnboardingProgressStep } from '../onboardingProgressService.ts';
import type { OnboardingStepDefinition } from '../onboardingTypes.ts';
import {
  OnboardingTooltipContent,
  OnboardingTooltipContentSharedBoard,
} from '../tooltips/OnboardingTooltipContents.tsx';
import {
  leaveNewElementTip,
  MOBILE_ADD_CONTENT,
  MOBILE_SEGMENT_PICKER,
  NEW_ELEMENT_BUTTON,
} from './onboardingStepsIntroMobile.tsx';
import { RETURN_HOME } from './onboardingStepsSecondSession.ts';
import {
  createEntryStep,
  createSegmentPickerStep,
  findMostRecent,
  isAtHome,
  revealSharedBoard,
  selectMostRecentAlias,
} from './onboardingStepsUtils.ts';

const SEGMENT_PICKER = 'qx-invited-segment-picker';
const OPEN_SHARED_BOARD = 'qx-1-invited-navigate-board';
const DRAGGING = 'qx-1a-invited-navigate-board-hidden';
const ADD_CONTENT = 'qx-3-invited-edit-intro-done';

const DEFAULT_DISABLE_SELECTORS = [
  '.mobile-board-tab',
  '#mobile-more-button',
  '.MobileHeader .left-section',
  '.MobileHeader .right-section',
  '.MobileImageTool',
  NEW_ELEMENT_BUTTON,
];

const UNTIL_BOARD_IS_OPEN = {
  tour: { position: 1, length: 2 },
  disable: { selectors: DEFAULT_DISABLE_SELECTORS, actions: [ELEMENT_CREATE], contextMenu: true },
};

export const ONBOARDING_STEPS_INTRO_INVITED_MOBILE_MODERN: OnboardingStepDefinition[] = [
  createEntryStep(MOBILE_INVITED_USER_ONBOARDING, SEGMENT_PICKER),
  {
    ...createSegmentPickerStep(SEGMENT_PICKER, OPEN_SHARED_BOARD),
    callback: () => setOnboardingProgressStep(MOBILE_SEGMENT_PICKER),
  },
  {
    id: OPEN_SHARED_BOARD,
    dispatch: revealSharedBoard,
    callback() {
      setOnboardingProgressStep(OPEN_SHARED_BOARD);
      sendAmplitudeEvent({ eventType: 'Started onboarding tutorial' });
    },
    ...UNTIL_BOARD_IS_OPEN,
    tip: {
      selector: selectMostRecentAlias,
      position: 'bottom',
      distance: 15,
      delay: 300,
      component: OnboardingTooltipContentSharedBoard,
    },
    nextStep: ({ type }) => (type === DRAG_START ? DRAGGING : type === CURRENT_BOARD_ID_SET && ADD_CONTENT),
    detour: (state) => (isAtHome(state) ? !findMostRecent(isAlias, state) && MOBILE_ADD_CONTENT : ADD_CONTENT),
  },
  { id: DRAGGING, ...UNTIL_BOARD_IS_OPEN, nextStep: ({ type }) => type === DRAG_END && OPEN_SHARED_BOARD },
  {
    id: ADD_CONTENT,
    tour: { position: 2, length: 2 },
    dispatch: markTourAsSeen,
    callback() {
      setOnboardingProgressStep(RETURN_HOME);
      sendAmplitudeEvent({ eventType: 'Finished onboarding tutorial' });
    },
    tip: {
      selector: NEW_ELEMENT_BUTTON,
      position: 'top',
      component: () => <OnboardingTooltipContent message="Now you're ready to add some content to the board" />,
    },
    disable: { contextMenu: true },
    nextStep: leaveNewElementTip,
  },
];
