/*
 * Drives the onboarding through a real store with the thunk, history and onboarding middlewares,
 * and checks where the user ends up. Most cases build a store with setUp, send actions through its
 * after function and compare the id of the step that is then current. The stored progress, the
 * user's education codes and the path of the history are checked where a flow has to leave traces.
 * One case renders a tip by itself to read its text.
 */
import { screen } from '@testing-library/react';
import { createMemoryHistory } from 'history';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { Action } from '#common/actions/actionTypes.ts';
import { createBatchAction } from '#common/actions/batchActions.ts';
import { ELEMENT_CREATE } from '#common/elements/elementConstants.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { BOARD_ERROR } from '#common/error/errorConstants.ts';
import {
  ONBOARDING_EDUCATION_CODES as CODES,
  MOBILE_INVITED_USER_ONBOARDING,
  ONBOARDING_EDUCATION_ALL,
  ONBOARDING_FLOW_IDS,
  PUBLISH_FEEDBACK_REGISTRATION_ONBOARDING,
} from '#common/users/userEducationConstants.ts';
import type { UserChanges } from '#common/users/userModel.ts';
import { initialiseElementTypes } from '#server/app/components/elements/initialiseElementTypes.ts';
import { closeErrorNotice, openErrorNotice } from '../../components/error/errorNoticeActions.ts';
import { modalClosed } from '../../components/modal/modalActions.ts';
import { activeModalIdSelector } from '../../components/modal/modalSelector.ts';
import { togglePopup } from '../../components/popupPanel/popupActions.ts';
import { PopupId } from '../../components/popupPanel/popupConstants.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { deleteElement } from '../../element/actions/elementCreateActions.ts';
import { selectOnlyElements } from '../../element/selection/selectionActions.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { createHistoryMiddleware } from '../../routing/historyBinding.ts';
import { createAppStore } from '../../store/createAppStore.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { createThunkMiddleware } from '../../store/thunkMiddleware.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import { stateAfter } from '../../testing/stateAfter.ts';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { getCurrentUser, getCurrentUserEducation } from '../../user/currentUserSelector.ts';
import { dragEnd, dragStart } from '../../utils/dnd/draggingActions.ts';
import { currentToolbarUpdated } from '../toolbar/toolbarActions.ts';
import { onboardingGotoStep } from './onboardingActions.ts';
import { startOnboarding } from './onboardingEngine.ts';
import { skipTour } from './onboardingFlowActions.ts';
import { onboardingMiddleware } from './onboardingMiddleware.ts';
import { getOnboardingProgressStep, setOnboardingProgressStep } from './onboardingProgressService.ts';
import { getCurrentOnboardingStep, getCurrentOnboardingStepId } from './onboardingSelector.ts';
import { ONBOARDING_STEPS } from './steps/onboardingStepsConfig.ts';

type Dispatchable = Action | AppThunk;

/** Ada is at home, where she has the board "trip" and a link to it. */
function setUp(user: UserChanges = {}) {
  initialiseElementTypes();
  const history = createMemoryHistory({ initialEntries: ['/trip'] });
  const store = createAppStore(
    [createThunkMiddleware(), createHistoryMiddleware(history), onboardingMiddleware],
    stateAfter(
      loadTestElements(
        { id: 'home', elementType: 'BOARD', location: undefined, acl: { ada: 31 } },
        { id: 'trip', elementType: 'BOARD', location: onCanvas('home') },
        { id: 'link', elementType: 'ALIAS', location: onCanvas('home'), content: { linkTo: 'trip' } },
      ),
      currentBoardIdSet({ boardId: 'home' }),
    ),
  );
  // The user is set by a dispatch on the finished store, since the middleware attaches its
  // listeners when a user arrives. The education given here therefore settles which listeners a
  // test has. The spread comes last so that a test can override the defaults.
  store.dispatch(setCurrentUser({ _id: 'ada', rootBoardId: 'home', userSegment: 'design', education: 0, ...user }));

  /** Answers the step at which the actions leave the flow. */
  async function after(...actions: Dispatchable[]) {
    // The actions go out in one go, without a wait between them. Two actions in one call thus test
    // what happens while a step is still loading, and two calls test one step after the other.
    for (const action of actions) store.dispatch(action);
    // Steps are loaded on demand, so the id read before this wait could still be that of the step
    // being left.
    await vi.dynamicImportSettled();
    return getCurrentOnboardingStepId(store.getState());
  }
  return { ...store, after, history };
}

/**
 * The creation source has to be the toolbar for a listener to take notice. The flags are put on
 * the batch and not on its member, because the middleware reads remote from the outer action.
 */
const dropTool = (id: string, elementType: string, flags = {}) =>
  createBatchAction({
    actions: [{ type: ELEMENT_CREATE, id, elementType, location: onCanvas('home'), creationSource: 'TOOLBAR' }],
    ...flags,
  });

const open = (boardId: string) => currentBoardIdSet({ boardId });

const remoteDragStart = { ...dragStart(), remote: true };

// The progress lives in local storage, and what one test left there would steer the next start.
beforeEach(() => localStorage.clear());

describe('a tour', () => {
  // Starting must empty the account's field as well: a later start prefers it to the stored
  // progress and would begin the flow again.
  it.each(ONBOARDING_FLOW_IDS)('%s leaves the account and comes to a tip', async (onboarding) => {
    const { after, getState } = setUp({ onboarding });
    await after(startOnboarding());
    expect(getCurrentUser(getState()).get('onboarding')).toBeNull();
    expect(getCurrentOnboardingStep(getState())?.tip).toBeDefined();
  });

  // Comparing the offending steps with an empty list, rather than counting them, lets a failure
  // print which step blocks something without a tour bar.
  it('can be skipped at every step that blocks something', () => {
    expect([...ONBOARDING_STEPS.values()].filter(({ disable, tour }) => disable && !tour)).toEqual([]);
  });

  it('stays skipped although a step was on its way', async () => {
    const { after, getState } = setUp();
    await after(onboardingGotoStep('default-3-open-board'));
    // Opening the board asks for the next step, and the skip follows with no wait between. If the
    // request arrives after the skip, leaveStep finds that the step it was to leave is no longer
    // current and does nothing.
    expect(await after(open('trip'), skipTour())).toBeUndefined();
    expect(getOnboardingProgressStep()).toBeNull();
    // Skipping marks the full set of codes, whereas a tour that is merely over marks two of them.
    expect(getCurrentUserEducation(getState())).toBe(ONBOARDING_EDUCATION_ALL);
  });

  it('follows a user who walks ahead, comes back and removes the board', async () => {
    const { after } = setUp();
    // The path runs 3, 4, 3, 1. Each call goes on from the step that the one before it reached, so
    // their order matters.
    await after(onboardingGotoStep('default-3-open-board'));
    expect(await after(open('trip'))).toBe('default-4-pick-template');
    expect(await after(open('home'))).toBe('default-3-open-board');
    expect(await after(deleteElement({ id: 'trip' }))).toBe('default-1-create-board');
  });

  it('waits while a new user is on another board', async () => {
    const { after } = setUp({ onboarding: 'default-onboarding' });
    // The board is opened before the start, so the flow already begins away from home and has to
    // wait.
    expect(await after(open('trip'), startOnboarding())).toBe('default-waiting-for-home');
    expect(await after(open('home'))).toBe('default-1-create-board');
  });

  it('waits while somebody who is sent home reads why', async () => {
    const { after } = setUp({ onboarding: PUBLISH_FEEDBACK_REGISTRATION_ONBOARDING });
    await after(open('trip'), startOnboarding());
    // The notice opens before the board changes, so being home is not enough to end the wait: the
    // tour begins when the notice is closed.
    const refusal = openErrorNotice({ errorNoticeId: BOARD_ERROR.ACCESS_DENIED });
    expect(await after(refusal, open('home'))).toBe('4-invited-intro-waiting-for-home');
    expect(await after(closeErrorNotice())).toBe('default-1-create-board');
  });

  it('is over when its stored step is unknown', async () => {
    // Plain objects inherit this name, so a lookup in one would find something. The steps are
    // asked with has, which knows only their own ids, and the start then clears the progress and
    // marks the tour as seen.
    setOnboardingProgressStep('constructor');
    const { after, getState } = setUp();
    expect(await after(startOnboarding())).toBeUndefined();
    expect(getOnboardingProgressStep()).toBeNull();
    expect(getCurrentUserEducation(getState())).toBe(CODES.DESKTOP_ONBOARDING | CODES.ANNOUNCE_TABLE);
  });
});

// The rows differ only in Ada's acl value on the open board, so the wording has to follow from it.
it.each([
  [31, 'Tap to add a note, a picture or a whole new board.'],
  [9, 'Tap, then drag a comment onto the board, or onto one of its cards.'],
])('with the value %i, the tip of a phone says "%s"', (value, hint) => {
  // Should the step or its tip disappear, the test fails here with a clear cause instead of
  // rendering undefined.
  const Tip = ONBOARDING_STEPS.get('qx-1-add-content')?.tip?.component ?? expect.unreachable();
  renderWithStores(
    <Tip />,
    setCurrentUser({ _id: 'ada' }),
    loadTestElements({ id: 'trip', elementType: 'BOARD', acl: { ada: value } }),
    open('trip'),
  );
  expect(screen.getByText(hint)).toBeDefined();
});

describe('the invited flow on a phone', () => {
  it('leads to the shared board and to the button that adds', async () => {
    const { after, getState } = setUp();
    await after(onboardingGotoStep(MOBILE_INVITED_USER_ONBOARDING));
    // The tip points at the link on Ada's home board and not at the shared board's own id.
    expect(getCurrentOnboardingStep(getState())?.tip?.selector).toBe('#el-link');
    expect(await after(dragStart())).toBe('qx-1a-invited-navigate-board-hidden');
    expect(await after(dragEnd())).toBe('qx-1-invited-navigate-board');
    expect(await after(open('trip'))).toBe('qx-3-invited-edit-intro-done');
    // No step is current any more, yet the flow has stored the one with which the next visit is to
    // begin.
    expect(await after(currentToolbarUpdated({ id: 'list', type: 'create-element' }))).toBeUndefined();
    expect(getOnboardingProgressStep()).toBe('return-home');
  });

  // Both conditions are needed to be sent home: the board was restored and the user has not been
  // active yet. The other rows stay on /trip, the path with which setUp starts the history.
  it.each([
    ['leads home from the board of the last visit', true, false, '/home'],
    ['leaves whoever has begun there', true, true, '/trip'],
    ['leaves whoever has followed a link', false, false, '/trip'],
  ])('at the second visit %s', async (_case, restored, hasBeenActive, path) => {
    Object.assign(navigator, { userActivation: { hasBeenActive } });
    // The account names no flow here, so the start falls through to this stored step. It serves
    // once: the progress is empty afterwards in all three rows.
    setOnboardingProgressStep('return-home');
    const { after, history } = setUp();
    await after(currentBoardIdSet({ boardId: 'trip', restored }), startOnboarding());
    expect(history.location.pathname).toBe(path);
    expect(getOnboardingProgressStep()).toBeNull();
  });

  it("drops the user's own new elements, but not other people's", async () => {
    const { after, getState } = setUp();
    await after(onboardingGotoStep(MOBILE_INVITED_USER_ONBOARDING));
    // The step disables the creation of elements, so the middleware withholds the first batch from
    // the reducers. The second is remote and passes, since it has already happened elsewhere.
    await after(dropTool('own', 'CARD'), dropTool('theirs', 'CARD', { remote: true }));
    expect(['own', 'theirs'].filter((id) => getElements(getState()).has(id))).toEqual(['theirs']);
  });
});

describe('an explanation', () => {
  const selectColumn = selectOnlyElements({ ids: ['column'] });

  // The second and third rows fail for different reasons: with the code seen no listener is
  // attached, while a remote batch meets an attached listener that ignores it.
  it.each([
    ['a first column', 0, {}, 'explain-COLUMN'],
    ['a later column', CODES.EXPLAIN_COLUMN, {}, undefined],
    ["somebody else's column", 0, { remote: true }, undefined],
  ])('for %s', async (_name, education, flags, step) => {
    expect(await setUp({ education }).after(dropTool('column', 'COLUMN', flags), selectColumn)).toBe(step);
  });

  // In the first row the explanation goes and does not start afresh, because the first column has
  // removed the listener and marked its code.
  it.each([
    ['the user makes the next one', dropTool('next', 'COLUMN'), undefined],
    ['the user opens a menu, which it could cover', togglePopup(PopupId.SEARCH), undefined],
    ['somebody else makes one', dropTool('next', 'COLUMN', { remote: true }), 'explain-COLUMN'],
  ])('after %s', async (_name, action, step) => {
    const { after } = setUp();
    await after(dropTool('column', 'COLUMN'), selectColumn);
    expect(await after(action)).toBe(step);
  });

  it('does not interrupt a tour', async () => {
    const { after } = setUp();
    await after(onboardingGotoStep('default-3-open-board'));
    // While a step is current the middleware asks that step alone, and the listeners are not
    // tested.
    expect(await after(dropTool('column', 'COLUMN'), selectColumn)).toBe('default-3-open-board');
  });
});

describe('the announcement of tables', () => {
  it('comes once, and its arrow goes with the next thing that the user does', async () => {
    // The announcement's listener is attached only to a user who has seen the desktop tour, hence
    // this code.
    const { after, getState } = setUp({ education: CODES.DESKTOP_ONBOARDING });
    await after(open('trip'));
    expect(activeModalIdSelector(getState())).toBe('TABLE_ANNOUNCEMENT');
    expect(await after(modalClosed())).toBe('announce-table-2-arrow');
    // Somebody else's drag leaves the arrow standing, and the user's own ends it. Opening another
    // board afterwards brings nothing back, as the listener is gone.
    expect(await after(remoteDragStart)).toBe('announce-table-2-arrow');
    expect(await after(dragStart(), dragEnd())).toBeUndefined();
    expect(await after(open('home'))).toBeUndefined();
  });

  it('spares whoever has had them from the first day', async () => {
    const { after } = setUp();
    // With no code seen the listener was not attached at all. The start then marks the tour and
    // the table news together, so the next change of board stays quiet too.
    expect(await after(open('trip'))).toBeUndefined();
    expect(await after(startOnboarding(), open('home'))).toBeUndefined();
  });
});
