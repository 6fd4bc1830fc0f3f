import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { ClonesResponse } from '#common/api/elementsApi.ts';
import type { ElementChanges } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_DIFF_UPDATE } from '#common/elements/elementConstants.ts';
import type { QVElement } from '#common/elements/elementModel.ts';
import { buildElement, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getContent, getElementType } from '#common/elements/utils/elementPropertyUtils.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { http } from '../../utils/services/http/http.ts';
import { redoAction, undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import { moveElements } from '../actions/elementMoveActions.ts';
import { moveElementsToTrash } from '../actions/elementTrashActions.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { duplicateElements } from '../duplicate/elementDuplicateService.ts';
import { getRenderedElements } from '../selection/selectedElementsSelector.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { fetchCloneInstances } from './cloneInstancesActions.ts';
import { cloneInstancesModeSelector } from './cloneInstancesSelector.ts';
import { convertDuplicateToClone, dismissCloneSuggestion, getSuggestedOriginalId } from './cloneSuggestion.ts';

vi.mock('../../utils/services/http/http.ts');
vi.mock('../../analytics/errorReporting.ts');

const location = onCanvas('board');
const COUNTS: ClonesResponse = {
  originalElementId: 'note',
  instanceCount: 2,
  validInstanceCount: 2,
  reachableInstanceCount: 2,
  reachableInstanceIds: ['note', 'clone'],
  reachableInstanceBoardCount: 1,
  reachableInstanceBoardIds: ['board'],
  elements: {},
};

const answer = (fields: Partial<ClonesResponse> = {}) =>
  vi.mocked(http).mockResolvedValue({ data: { ...COUNTS, ...fields } } as Awaited<ReturnType<typeof http>>);

function setUp(original: Partial<QVElement> = {}) {
  const store = createBoardStore(
    { id: 'note', location, content: { textContent: 'Milk', hasClones: true }, ...original },
    { id: 'clone', elementType: 'CLONE', location, content: { linkTo: 'note' } },
    { id: 'plain', location, content: { textContent: 'Eggs' } },
  );
  return {
    ...store,
    content: (id: string) => getContent(store.element(id)),
    shown: (id: string) => getContent(getRenderedElements([id], getElements(store.getState())).first()),
    duplicate: (originalElementId: string, newElementId = 'copy') =>
      store.dispatch(duplicateElements([{ originalElementId, newElementId, newElementLocation: location }])),
  };
}

beforeEach(() => {
  vi.useFakeTimers();
  answer().mockClear();
});
afterEach(() => vi.useRealTimers());

describe('a change of a clone', () => {
  it.each<[ElementChanges, string, string]>([
    [{ width: 20, locked: true }, 'clone', 'note'],
    [{ textContent: 'Oats' }, 'note', 'clone'],
    [{ textContent: 'Oats', width: 20 }, 'note', 'clone'],
  ])('%j lands on the %s alone, also when it is undone and redone', (changes, target, other) => {
    const { dispatch, content } = setUp();
    const untouched = content(other);

    dispatch(updateElement({ id: 'clone', changes }));
    expect(content(target)).toMatchObject(changes);
    dispatch(undoAction());
    expect(content(target)).not.toMatchObject(changes);
    dispatch(redoAction());
    expect(content(target)).toMatchObject(changes);
    expect(content(other)).toEqual(untouched);
  });

  it('names the clone that gives the right to it, in a replay and a text difference too', () => {
    const { dispatch, dispatched } = setUp();
    const routed = { id: 'note', isCloneUpdate: true, cloneId: 'clone' };

    dispatch(updateElement({ id: 'clone', changes: { textContent: 'Oats' } }));
    expect(dispatched.at(-1)).toMatchObject({ updates: [routed] });
    dispatch(undoAction());
    expect(dispatched.find(({ isUndo }) => isUndo)).toMatchObject({ payload: [{ updates: [routed] }] });
    dispatch({ type: ELEMENT_DIFF_UPDATE, id: 'clone', changes: { textContent: {} } });
    expect(dispatched.at(-1)).toMatchObject(routed);
  });

  it('is undone although its original is in the trash', () => {
    const { dispatch, content } = setUp();
    dispatch(moveElementsToTrash({ currentBoardId: 'board', elementIds: ['note'] }));
    dispatch(updateElement({ id: 'clone', changes: { textContent: 'Oats' } }));
    dispatch(undoAction());
    expect(content('note')?.textContent).toBe('Milk');
  });

  it('is applied as it comes when it is somebody else’s', () => {
    const { dispatch, content } = setUp();
    dispatch({ ...updateElement({ id: 'clone', changes: { textContent: 'Oats' } }), remote: true });
    expect(content('note')?.textContent).toBe('Milk');
  });
});

describe('a fresh copy', () => {
  it('becomes a clone with a size of its own, in one step', async () => {
    const { dispatch, duplicate, element, content, shown } = setUp();
    await duplicate('plain');
    dispatch(convertDuplicateToClone('copy'));
    dispatch(undoAction());
    expect(getElementType(element('copy'))).toBe('CARD');
    expect(content('copy')).toMatchObject({ textContent: 'Eggs', clone: null });
    dispatch(redoAction());

    dispatch(updateElement({ id: 'plain', changes: { textContent: 'Six eggs', width: 50, locked: true } }));
    expect(shown('copy')).toMatchObject({ textContent: 'Six eggs', width: null, locked: null });
  });

  it.each([
    ['it was declined', dismissCloneSuggestion('copy')],
    ['it was written in', updateElement({ id: 'copy', changes: { textContent: 'Ham' } })],
    ['somebody else wrote in it', { ...updateElement({ id: 'copy', changes: { textContent: 'Ham' } }), remote: true }],
    ['its source is gone', { type: 'ELEMENT_DELETE', id: 'plain', location, remote: true }],
  ])('stays a note once %s', async (_case, action) => {
    const { dispatch, duplicate, element } = setUp();
    await duplicate('plain');
    dispatch(action);
    dispatch(convertDuplicateToClone('copy'));
    expect(getElementType(element('copy'))).toBe('CARD');
  });

  it('is asked although its source once declined', async () => {
    const { dispatch, duplicate, getState } = setUp();
    dispatch(dismissCloneSuggestion('plain'));
    await duplicate('plain');
    expect(getSuggestedOriginalId(getState(), 'copy')).toBe('plain');
  });

  it.each([
    ['one more clone', {}, 'CLONE', { linkTo: 'note' }],
    ['a plain note when the original is on a closed board', { location: undefined }, 'CARD', { textContent: 'Milk' }],
  ])('of a clone is %s', async (_case, original, elementType, expected) => {
    const { duplicate, element, content } = setUp(original);
    await duplicate('clone');
    expect([getElementType(element('copy')), content('copy')]).toEqual([elementType, expected]);
  });

  it('of a clone is sent after that of its original, which the service must know first', async () => {
    const { dispatch, dispatched } = setUp();
    const requests = ['clone', 'note'].map((id) => ({
      originalElementId: id,
      newElementId: `copy of ${id}`,
      newElementLocation: location,
    }));
    await dispatch(duplicateElements(requests));
    expect(dispatched).toContainEqual(
      expect.objectContaining({
        payload: [
          expect.objectContaining({ id: 'copy of note' }),
          expect.objectContaining({ id: 'copy of clone', content: { linkTo: 'copy of note' } }),
        ],
      }),
    );
  });
});

describe('the instances', () => {
  const request = fetchCloneInstances({ elementId: 'clone', checkCloneProps: true });

  it('are counted anew when one of them is trashed, and for no other move', async () => {
    const { dispatch } = setUp();
    dispatch(moveElements({ moves: [{ id: 'note', location: onCanvas('board', 9) }] }));
    dispatch(moveElementsToTrash({ currentBoardId: 'board', elementIds: ['clone', 'plain'] }));
    await vi.runAllTimersAsync();
    expect(vi.mocked(http).mock.calls).toEqual([
      [{ url: 'elements/clone/clones', params: { id: 'note', tokens: '', 'check-clone-props': true } }],
    ]);
  });

  it.each([
    ['CURRENT_BOARD_ONLY', {}],
    ['NO_CLONES', { validInstanceCount: 1 }],
    ['PRIVATE_BOARDS', { reachableInstanceCount: 1 }],
    ['MANY_BOARDS', { reachableInstanceBoardCount: 2 }],
  ])('give the mode %s to clone and original, until a fetch fails', async (mode, counts) => {
    const { dispatch, getState } = setUp();
    const getModes = () => ['clone', 'note'].map((elementId) => cloneInstancesModeSelector(getState(), { elementId }));
    expect(getModes()).toEqual(['LOADING', 'LOADING']);

    answer(counts);
    await dispatch(request);
    expect(getModes()).toEqual([mode, mode]);

    vi.mocked(http).mockRejectedValue(new Error('No answer'));
    await expect(dispatch(request)).rejects.toThrow();
    expect(getModes()).toEqual(['ERROR', 'ERROR']);
  });

  it('bring the boards that hold them, but no older text', async () => {
    const { dispatch, element, content } = setUp();
    const stale = buildElement({ id: 'note', content: { textContent: 'Mi' } });
    answer({ elements: { note: stale, far: buildElement({ id: 'far', elementType: 'BOARD' }) } });
    await dispatch(request);
    expect(element('far')).toBeDefined();
    expect(content('note')?.textContent).toBe('Milk');
  });
});
