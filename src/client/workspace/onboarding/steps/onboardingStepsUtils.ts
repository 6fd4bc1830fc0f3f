import { MODAL_CLOSE, MODAL_OPEN } from '#client/components/modal/modalConstants.ts';
import { POPUP_CLOSE, POPUP_OPEN, POPUP_TOGGLE } from '#client/components/popupPanel/popupConstants.ts';
import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { getCurrentBoardChildIds } from '#client/element/selectors/currentBoardSelector.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { openInbox } from '#client/inbox/inboxActions.ts';
import { ROUTE_PATHS } from '#client/routing/routePaths.ts';
import type { LocationChangeAction } from '#client/routing/routingActions.ts';
import { LOCATION_CHANGE } from '#client/routing/routingConstants.ts';
import { getLocationPathname } from '#client/routing/routingSelector.ts';
import type { AppThunk, RootState } from '#client/store/storeTypes.ts';
import { getCurrentUserRootBoardId } from '#client/user/currentUserSelector.ts';
import { DRAG_START } from '#client/utils/dnd/draggingConstants.ts';
import { getDomElementId } from '#client/utils/dom/domUtil.ts';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { isAction } from '#common/actionUtils.ts';
import { ELEMENT_CREATE, ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { ELEMENTS_DESELECT_ALL, ELEMENTS_DESELECTED, ELEMENTS_SELECTED } from '#common/elements/selectionConstants.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { sortByModified } from '#common/elements/utils/elementSortUtils.ts';
import { isAlias, isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { USER_NAVIGATE } from '#common/users/userConstants.ts';
import { clearPersistedUserOnboarding, onboardingNavigateToSegmentPicker } from '../onboardingFlowActions.ts';
import { setOnboardingProgressStep } from '../onboardingProgressService.ts';
import type { OnboardingStepDefinition, TipSelector } from '../onboardingTypes.ts';

/** What would lead away from a desktop tour. The account menu and the help stay within reach. */
export const DEFAULT_DISABLE_SELECTORS = [
  '.Trash',
  '.CurrentBoardHeader .BoardTitle',
  '.CurrentBoardHeaderUtil',
  '.HeaderShareButtonUtil',
  '.InboxClosed',
  '.ImageTool',
  '.FileTool',
  '.DrawingTool',
  '.AiAssistantTool',
  '.SelectionToolList > :not(.ToolbarDismissTool)',
  '.ToolbarPopupTool.MoreTool',
  '.UndoRedoUtil',
];

export const disableAllToolsBut = (toolKey: 'board' | 'card') => ({
  selectors: [...DEFAULT_DISABLE_SELECTORS, `.ElementToolDraggable:not(.element-tool-${toolKey})`],
  sparedToolId: `ELEMENT_${toolKey.toUpperCase()}`,
});

export const LAST_BREADCRUMB = '.BreadcrumbList > :last-child';

export const isAtHome = (state: RootState) => getCurrentBoardId(state) === getCurrentUserRootBoardId(state);

type ElementTest = (element: ImQVElement) => boolean;

export function findMostRecent(predicate: ElementTest, state: RootState) {
  const children = (getCurrentBoardChildIds(state) ?? []).flatMap((id) => getElements(state).get(id) ?? []);
  return children.filter(predicate).sort(sortByModified).at(-1);
}

const selectMostRecent =
  (predicate: ElementTest, fallback: string): TipSelector =>
  (_meta, state) => {
    const id = getElementId(findMostRecent(predicate, state));
    return id ? `#${getDomElementId(id)}` : fallback;
  };

export const selectMostRecentBoard = selectMostRecent(isBoard, '.Board');
export const selectMostRecentAlias = selectMostRecent(isAlias, '.Board');

/** What others share arrives in the inbox, which starts closed. */
export const revealSharedBoard = (): AppThunk => (dispatch, getState) => {
  const boardId = getCurrentBoardId(getState());
  if (boardId && !isElementOnCanvas(findMostRecent(isAlias, getState()))) dispatch(openInbox(boardId));
};

const userInitiatedActions = new Set([
  ELEMENT_CREATE,
  ELEMENTS_SELECTED,
  ELEMENTS_DESELECTED,
  ELEMENTS_DESELECT_ALL,
  ELEMENT_UPDATE,
  DRAG_START,
  MODAL_OPEN,
  POPUP_TOGGLE,
  POPUP_OPEN,
  POPUP_CLOSE,
  USER_NAVIGATE,
]);

export const isUserInitiatedAction = (action: AppAction) => !action.remote && userInitiatedActions.has(action.type);

/** A later start of the application goes on at this step. */
export const resumable = (step: OnboardingStepDefinition): OnboardingStepDefinition => ({
  ...step,
  callback: () => setOnboardingProgressStep(step.id),
});

/** Takes the flow off the account, so that it begins only once. */
export const createEntryStep = (flowId: string, firstStepId: string): OnboardingStepDefinition => ({
  id: flowId,
  dispatch: clearPersistedUserOnboarding,
  nextStep: () => firstStepId,
});

/** Every way out of the picker leaves its route, the browser's back button too. */
const leavesSegmentPicker = (action: AppAction, state: RootState) =>
  isAction<LocationChangeAction>(action, LOCATION_CHANGE) &&
  getLocationPathname(state) === ROUTE_PATHS.SEGMENT_PICKER &&
  action.payload.pathname !== ROUTE_PATHS.SEGMENT_PICKER;

export const createSegmentPickerStep = (id: string, nextStepId: string) =>
  resumable({
    id,
    dispatch: onboardingNavigateToSegmentPicker,
    nextStep: (action, state) => (action.type === MODAL_CLOSE || leavesSegmentPicker(action, state)) && nextStepId,
  });
