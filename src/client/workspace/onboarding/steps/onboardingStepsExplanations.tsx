import type { ComponentType } from 'react';
import { POPUP_TOGGLE } from '#client/components/popupPanel/popupConstants.ts';
import { getCurrentBoard } from '#client/currentBoard/currentBoardIdSelector.ts';
import { getCurrentlyEditingId } from '#client/element/editing/currentlyEditingSelector.ts';
import { LINE_POINT_DRAG_START } from '#client/element/line/lineUiConstants.ts';
import { getSelectedElementIds } from '#client/element/selection/selectedElementsSelector.ts';
import { LOCATION_CHANGE } from '#client/routing/routingConstants.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { DRAG_START } from '#client/utils/dnd/draggingConstants.ts';
import { getDomElementId } from '#client/utils/dom/domUtil.ts';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { ELEMENT_CREATE, ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { prop } from '#common/utils/immutableHelper.ts';
import { FINISH_STEP } from '../onboardingConstants.ts';
import { type ExplainedElementType, getExplanationStepId } from '../onboardingListeners.ts';
import type { OnboardingStepDefinition } from '../onboardingTypes.ts';
import { OnboardingExplainNewObjectTooltip } from '../tooltips/OnboardingExplainNewObjectTooltip.tsx';

const explain = (elementType: ExplainedElementType, message: string, tip?: string) => () => (
  <OnboardingExplainNewObjectTooltip {...{ elementType, message, tip }} />
);

function OnboardingTooltipContentExplainBoard() {
  const title = useAppSelector((state) => getTitle(getCurrentBoard(state)));
  return (
    <OnboardingExplainNewObjectTooltip
      elementType="BOARD"
      message={`You've created a new board inside ${title || 'this one'}`}
      tip="Put boards inside each other to create as many levels as you like"
    />
  );
}

const EXPLANATIONS: Record<ExplainedElementType, ComponentType> = {
  BOARD: OnboardingTooltipContentExplainBoard,
  CARD: explain('CARD', 'Notes hold any thought, long or short', 'Double click an empty spot to add one even faster'),
  COLUMN: explain(
    'COLUMN',
    'Columns let you group several things together',
    'Drag cards in, and sort them as you like',
  ),
  DOCUMENT: explain('DOCUMENT', 'Documents give longer texts a page of their own', 'Double click one to open it'),
  LINE: explain('LINE', 'Lines show how things belong together', 'Drop an end on a card, and it stays attached'),
  LINK: explain('LINK', 'Links keep web pages at hand', 'You can also paste an address straight onto the board'),
  TABLE: explain('TABLE', 'Tables do the sums for you', 'Start a cell with = to write a formula'),
  TASK_LIST: explain(
    'TASK_LIST',
    "To-do lists keep track of what's next",
    'Press Enter for another, Tab for a subtask',
  ),
};

/** A line's own node has no size, so the tip points at its path. */
const selectElement = (elementType: string, id = '') =>
  `#${getDomElementId(id)}${elementType === 'LINE' ? ' .line-path' : ''}`;

const ENDING_ACTIONS: readonly string[] = [
  DRAG_START,
  LOCATION_CHANGE,
  LINE_POINT_DRAG_START,
  ELEMENT_CREATE,
  POPUP_TOGGLE,
];

/** The user turns to something else, or does what the tip teaches: makes the next one, opens it, writes a formula. */
const endsExplanation = (elementType: string, action: AppAction) =>
  !action.remote &&
  flattenBatch(action).some(
    ({ type }) => ENDING_ACTIONS.includes(type) || (elementType === 'TABLE' && type === ELEMENT_UPDATE),
  );

/** Each explanation stands beside the first element of its kind, until the user turns to something else. */
export const ONBOARDING_STEPS_EXPLANATIONS = Object.entries(EXPLANATIONS).map(
  ([elementType, component]): OnboardingStepDefinition => ({
    id: getExplanationStepId(elementType),
    tip: {
      selector: (creation) => selectElement(elementType, prop<string>('id', creation)),
      position: 'right',
      distance: 24,
      delay: 400,
      className: 'light no-padding',
      component,
    },
    nextStep: (action) => endsExplanation(elementType, action) && FINISH_STEP,
    detour: (state) => getSelectedElementIds(state).isEmpty() && !getCurrentlyEditingId(state) && FINISH_STEP,
  }),
);
