import type { AppAction } from '#common/actions/actionTypes.ts';
import { isAction } from '#common/actionUtils.ts';
import type { ElementCreateAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_CREATE, ElementCreationSource } from '#common/elements/elementConstants.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { ONBOARDING_EDUCATION_CODES as CODES } from '#common/users/userEducationConstants.ts';
import { CURRENT_BOARD_ID_SET } from '../../currentBoard/currentBoardIdConstants.ts';
import { selectIsDesktopAppMode } from '../../platform/platformSelector.ts';
import { isDraggingSelector } from '../../utils/dnd/draggingSelector.ts';
import { getIsPresentationMode } from '../presentation/presentationSelector.ts';
import { isEditableSelector } from '../workspaceSelector.ts';
import { ANNOUNCE_TABLE_STEP } from './onboardingConstants.ts';
import { hasCurrentUserSeen } from './onboardingSelector.ts';
import type { OnboardingListener } from './onboardingTypes.ts';

const EXPLANATION_CODES = {
  CARD: CODES.EXPLAIN_NOTE,
  DOCUMENT: CODES.EXPLAIN_DOCUMENT,
  LINE: CODES.EXPLAIN_LINE,
  LINK: CODES.EXPLAIN_LINK,
  COLUMN: CODES.EXPLAIN_COLUMN,
  BOARD: CODES.EXPLAIN_BOARD,
  TASK_LIST: CODES.EXPLAIN_TASK_LIST,
  // Whoever has made a table needs no news of them.
  TABLE: CODES.EXPLAIN_TABLE | CODES.ANNOUNCE_TABLE,
} satisfies Partial<Record<ElementType, number>>;

export type ExplainedElementType = keyof typeof EXPLANATION_CODES;

export const getExplanationStepId = (elementType: string) => `explain-${elementType}`;

const isToolDrop = (action: AppAction, elementType: string) =>
  isAction<ElementCreateAction>(action, ELEMENT_CREATE) &&
  action.elementType === elementType &&
  action.creationSource === ElementCreationSource.TOOLBAR;

/** The listeners are small enough for the first bundle, and the steps are only loaded when one of them fires. */
export const ONBOARDING_LISTENERS: readonly OnboardingListener[] = [
  ...Object.entries(EXPLANATION_CODES).map(
    ([elementType, educationCode]): OnboardingListener => ({
      id: elementType,
      educationCode,
      predicate: (action, state) => isToolDrop(action, elementType) && selectIsDesktopAppMode(state),
      gotoStep: getExplanationStepId(elementType),
    }),
  ),
  {
    id: ANNOUNCE_TABLE_STEP,
    educationCode: CODES.ANNOUNCE_TABLE,
    // The news comes not on top of the tour, but in a later session, on the way from one board to another.
    attachmentPredicate: (state) => hasCurrentUserSeen(state, CODES.DESKTOP_ONBOARDING),
    predicate: ({ type }, state) =>
      type === CURRENT_BOARD_ID_SET &&
      selectIsDesktopAppMode(state) &&
      isEditableSelector(state) &&
      !isDraggingSelector(state) &&
      !getIsPresentationMode(state),
    gotoStep: ANNOUNCE_TABLE_STEP,
  },
];
