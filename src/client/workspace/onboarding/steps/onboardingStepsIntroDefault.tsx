import { CURRENT_BOARD_ID_SET } from '#client/currentBoard/currentBoardIdConstants.ts';
import { isCurrentlyEditing } from '#client/element/editing/currentlyEditingSelector.ts';
import { getCurrentBoardChildIds } from '#client/element/selectors/currentBoardSelector.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { DRAG_START } from '#client/utils/dnd/draggingConstants.ts';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import type { ElementCreateAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_CREATE } from '#common/elements/elementConstants.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { DEFAULT_USER_ONBOARDING, HAS_SEGMENT_USER_ONBOARDING } from '#common/users/userEducationConstants.ts';
import type { onboardingStepPassed } from '../onboardingActions.ts';
import { FINISH_STEP, ONBOARDING_STEP_PASSED, TEMPLATE_PICKER_STEP } from '../onboardingConstants.ts';
import { markTourAsSeen } from '../onboardingFlowActions.ts';
import { clearOnboardingProgressStep } from '../onboardingProgressService.ts';
import type { OnboardingStepDefinition } from '../onboardingTypes.ts';
import {
  OnboardingTooltipContent,
  OnboardingTooltipContentOpenBoard,
  OnboardingTooltipContentSuggestBoardNames,
} from '../tooltips/OnboardingTooltipContents.tsx';
import {
  createEntryStep,
  createSegmentPickerStep,
  DEFAULT_DISABLE_SELECTORS,
  disableAllToolsBut,
  findMostRecent,
  isAtHome,
  LAST_BREADCRUMB,
  resumable,
  selectMostRecentBoard,
} from './onboardingStepsUtils.ts';

export const SEGMENT_PICKER = 'default-segment-picker';
export const CREATE_BOARD = 'default-1-create-board';
const WAIT_FOR_HOME = 'default-waiting-for-home';
const NAME_BOARD = 'default-2-name-board';
const OPEN_BOARD = 'default-3-open-board';
const PICK_TEMPLATE = 'default-4-pick-template';
const ADD_NOTE = 'default-5-add-note';
const WRITE_NOTE = 'default-5a-write-note';
const DONE = 'default-6-intro-done';

const at = (position: number) => ({ position, length: 5 });

const hasContent = (state: RootState) => Boolean(getCurrentBoardChildIds(state)?.length);

const createsBoard = (action: AppAction) =>
  flattenBatch(action).some(
    (member) => isAction<ElementCreateAction>(member, ELEMENT_CREATE) && isBoard(member.elementType),
  );

const isTemplatePickerPassed = (action: AppAction) =>
  isAction<ReturnType<typeof onboardingStepPassed>>(action, ONBOARDING_STEP_PASSED) &&
  action.step === TEMPLATE_PICKER_STEP;

/** Make a board at home, name it, open it and fill it. */
export const ONBOARING_STEPS_INTRO_DEFAULT: OnboardingStepDefinition[] = [
  createEntryStep(DEFAULT_USER_ONBOARDING, SEGMENT_PICKER),
  createEntryStep(HAS_SEGMENT_USER_ONBOARDING, CREATE_BOARD),
  createSegmentPickerStep(SEGMENT_PICKER, CREATE_BOARD),
  // Whoever has followed a link to a board is left in peace there.
  resumable({ id: WAIT_FOR_HOME, detour: (state) => isAtHome(state) && CREATE_BOARD }),
  resumable({
    id: CREATE_BOARD,
    tour: at(1),
    tip: {
      selector: '#element-tool-board',
      position: 'right',
      delay: 300,
      component: () => (
        <OnboardingTooltipContent message="Let's make your first board" hint="Drag this onto the empty space." />
      ),
    },
    disable: disableAllToolsBut('board'),
    nextStep: (action) => createsBoard(action) && NAME_BOARD,
    detour: (state) => !isAtHome(state) && WAIT_FOR_HOME,
  }),
  resumable({
    id: NAME_BOARD,
    tour: at(2),
    tip: { selector: selectMostRecentBoard, position: 'bottom', component: OnboardingTooltipContentSuggestBoardNames },
    disable: { selectors: DEFAULT_DISABLE_SELECTORS },
    detour: (state) => !isCurrentlyEditing(state) && OPEN_BOARD,
  }),
  resumable({
    id: OPEN_BOARD,
    tour: at(3),
    tip: { selector: selectMostRecentBoard, position: 'bottom', component: OnboardingTooltipContentOpenBoard },
    disable: { selectors: DEFAULT_DISABLE_SELECTORS },
    detour: (state) => (isAtHome(state) ? !findMostRecent(isBoard, state) && CREATE_BOARD : PICK_TEMPLATE),
  }),
  resumable({
    id: PICK_TEMPLATE,
    tour: at(4),
    tip: {
      selector: '.BoardTemplatePickerPopup, .BoardTemplatePickerButton',
      position: 'left',
      delay: 300,
      component: () => (
        <OnboardingTooltipContent message="Want a head start?" hint="Pick a template, or start with an empty board." />
      ),
    },
    disable: { selectors: DEFAULT_DISABLE_SELECTORS },
    nextStep: (action) => isTemplatePickerPassed(action) && ADD_NOTE,
    detour: (state) => (isAtHome(state) ? OPEN_BOARD : hasContent(state) && WRITE_NOTE),
  }),
  resumable({
    id: ADD_NOTE,
    tour: at(5),
    tip: {
      selector: '#element-tool-card',
      position: 'right',
      component: () => (
        <OnboardingTooltipContent message="Add your first idea" hint="Drag a note onto the board and start typing." />
      ),
    },
    disable: disableAllToolsBut('card'),
    detour: (state) => (isAtHome(state) ? OPEN_BOARD : hasContent(state) && WRITE_NOTE),
  }),
  resumable({ id: WRITE_NOTE, tour: at(5), detour: (state) => !isCurrentlyEditing(state) && DONE }),
  {
    id: DONE,
    dispatch: markTourAsSeen,
    callback: clearOnboardingProgressStep,
    tip: {
      selector: LAST_BREADCRUMB,
      position: 'right',
      delay: 300,
      component: () => (
        <OnboardingTooltipContent
          message="You're all set"
          hint='Everything is saved as you go. "Home" takes you back to all your boards.'
          gotoStep={FINISH_STEP}
        />
      ),
    },
    nextStep: ({ type }) => (type === CURRENT_BOARD_ID_SET || type === DRAG_START) && FINISH_STEP,
  },
];
