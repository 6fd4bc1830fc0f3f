import { without } from 'es-toolkit';
import { getActiveErrorNoticeId } from '#client/components/error/errorNoticeSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { DRAG_START } from '#client/utils/dnd/draggingConstants.ts';
import { getCurrentBoardPermissions } from '#client/utils/permissions/permissionsSelector.ts';
import { isAlias } from '#common/elements/utils/elementTypeUtils.ts';
import { isFeedbackOnlyAccess, isFullAccess } from '#common/permissions/permissionUtil.ts';
import {
  INVITED_USER_ONBOARDING,
  PUBLIC_EDIT_REGISTRATION_ONBOARDING,
  PUBLISH_FEEDBACK_REGISTRATION_ONBOARDING,
} from '#common/users/userEducationConstants.ts';
import { markTourAsSeen } from '../onboardingFlowActions.ts';
import type { OnboardingStepDefinition } from '../onboardingTypes.ts';
import {
  OnboardingTooltipContent,
  OnboardingTooltipContentSharedBoard,
} from '../tooltips/OnboardingTooltipContents.tsx';
import { CREATE_BOARD, SEGMENT_PICKER } from './onboardingStepsIntroDefault.tsx';
import {
  createEntryStep,
  createSegmentPickerStep,
  DEFAULT_DISABLE_SELECTORS,
  findMostRecent,
  isAtHome,
  LAST_BREADCRUMB,
  resumable,
  revealSharedBoard,
  selectMostRecentAlias,
} from './onboardingStepsUtils.ts';

const INVITED_SEGMENT_PICKER = 'invited-segment-picker';
const OPEN_SHARED_BOARD = '1-invited-navigate-board';
const EXPLAIN_BREADCRUMBS = '2-invited-explain-breadcrumbs';
const EXPLAIN_EDITING = '3a-invited-edit-intro-done';
const EXPLAIN_COMMENTING = '3b-invited-feedback-intro-comment';
const WAIT_FOR_HOME = '4-invited-intro-waiting-for-home';

const at = (position: number) => ({ position, length: 3 });

function getStepForRights(state: RootState) {
  const permissions = getCurrentBoardPermissions(state);
  if (isFullAccess(permissions)) return EXPLAIN_EDITING;
  return isFeedbackOnlyAccess(permissions) ? EXPLAIN_COMMENTING : WAIT_FOR_HOME;
}

const OnboardingTooltipInvitedExplainBreadcrumbs = () => (
  <OnboardingTooltipContent
    message="Notice that the top bar has updated to show you're inside the board."
    gotoStep={useAppSelector(getStepForRights)}
  />
);

const createToolStep = (id: string, toolKey: string, message: string, hint: string) =>
  resumable({
    id,
    tour: at(3),
    tip: {
      selector: `#element-tool-${toolKey}`,
      position: 'right',
      component: () => <OnboardingTooltipContent message={message} hint={hint} gotoStep={WAIT_FOR_HOME} />,
    },
    nextStep: ({ type }) => type === DRAG_START && WAIT_FOR_HOME,
    detour: (state) => isAtHome(state) && WAIT_FOR_HOME,
  });

/** The flow for those who came for somebody else's board. Their own first board waits until they go home. */
export const ONBOARDING_STEPS_INTRO_INVITED: OnboardingStepDefinition[] = [
  createEntryStep(INVITED_USER_ONBOARDING, INVITED_SEGMENT_PICKER),
  createEntryStep(PUBLIC_EDIT_REGISTRATION_ONBOARDING, EXPLAIN_EDITING),
  createEntryStep(PUBLISH_FEEDBACK_REGISTRATION_ONBOARDING, EXPLAIN_COMMENTING),
  createSegmentPickerStep(INVITED_SEGMENT_PICKER, OPEN_SHARED_BOARD),
  resumable({
    id: OPEN_SHARED_BOARD,
    tour: at(1),
    dispatch: revealSharedBoard,
    tip: {
      selector: selectMostRecentAlias,
      position: 'bottom',
      distance: 15,
      delay: 300,
      component: OnboardingTooltipContentSharedBoard,
    },
    disable: { selectors: without(DEFAULT_DISABLE_SELECTORS, '.InboxClosed') },
    detour: (state) => (isAtHome(state) ? !findMostRecent(isAlias, state) && CREATE_BOARD : EXPLAIN_BREADCRUMBS),
  }),
  resumable({
    id: EXPLAIN_BREADCRUMBS,
    tour: at(2),
    tip: {
      selector: LAST_BREADCRUMB,
      position: 'right',
      delay: 300,
      component: OnboardingTooltipInvitedExplainBreadcrumbs,
    },
    detour: (state) => isAtHome(state) && WAIT_FOR_HOME,
  }),
  createToolStep(
    EXPLAIN_EDITING,
    'card',
    "Now you're ready to add some content to the board",
    'Drag a note onto it and start typing.',
  ),
  createToolStep(
    EXPLAIN_COMMENTING,
    'comment-thread',
    'Say what you think',
    'Drag a comment onto the board, or onto one of its cards.',
  ),
  resumable({
    id: WAIT_FOR_HOME,
    dispatch: markTourAsSeen,
    // Whoever is sent home, because the shared board was closed, first reads why.
    detour: (state) => isAtHome(state) && !getActiveErrorNoticeId(state) && SEGMENT_PICKER,
  }),
];
