import { fromJS } from 'immutable';
import { beforeAll, describe, expect, it } from 'vitest';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { createBatchAction } from '#common/actions/batchActions.ts';
import type { QVElement } from '#common/elements/elementModel.ts';
import { buildElement, buildElementMap, inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { getContent, getParentId, getScore, getVersionId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isElementId } from '#common/uid/idValidator.ts';
import { initialiseElementTypes } from '#server/app/components/elements/initialiseElementTypes.ts';
import { createAppStore } from '../store/createAppStore.ts';
import type { AppMiddleware } from '../store/storeTypes.ts';
import { createThunkMiddleware } from '../store/thunkMiddleware.ts';
import { updateElementAcl } from '../testing/elementActions.ts';
import { applyActions, stateAfter } from '../testing/stateAfter.ts';
import { setCurrentUser } from '../user/currentUserActions.ts';
import {
  convertToClone,
  createDuplicates,
  hasContentsToDuplicate,
  revertConvertToClone,
} from './actions/elementCopyActions.ts';
import { createElements, createNewElement, deleteElement } from './actions/elementCreateActions.ts';
import { getNewElementId, reserveElementIds } from './actions/elementIdActions.ts';
import { elementsPurge, loadElements } from './actions/elementLoadActions.ts';
import { atomicMoveAndUpdate, moveElements } from './actions/elementMoveActions.ts';
import { moveElementsToTrash } from './actions/elementTrashActions.ts';
import { setElementType, updateElement } from './actions/elementUpdateActions.ts';
import { getElements } from './selectors/elementSelector.ts';

const text = (words: string) => ({ type: 'doc', content: [{ type: 'text', text: words }] });

function setUp(...stored: Partial<QVElement>[]) {
  const sent: AppAction[] = [];
  const recordSent: AppMiddleware = () => (next) => (action) => {
    if (action.sync) sent.push(action);
    return next(action);
  };
  const start = stateAfter(setCurrentUser({ _id: 'ada', clientId: '00000a' }), loadElements(stored.map(buildElement)));
  const { dispatch, getState } = createAppStore([createThunkMiddleware({}), recordSent], start);
  const elements = () => getElements(getState());
  const plain = (id: string) => elements().get(id)?.toJS();
  const order = (listId: string) =>
    elements()
      .filter((element) => getParentId(element) === listId)
      .sortBy(getScore)
      .keySeq()
      .join('');
  return { dispatch, elements, plain, order, sent, start };
}

beforeAll(() => {
  initialiseElementTypes();
});

describe('the root reducer without a browser', () => {
  it('follows a note from its creation to the trash, and so does a store that only gets what was sent', () => {
    expect(globalThis).not.toHaveProperty('window');
    const { dispatch, elements, plain, sent, start } = setUp();

    const boardId = dispatch(createNewElement({ elementType: 'BOARD', location: onCanvas('home') }));
    const id = dispatch(createNewElement({ elementType: 'CARD', location: onCanvas('home', 1, 2) }));
    dispatch(moveElements({ moves: [{ id, location: onCanvas(boardId, 5, 6) }] }));
    expect(sent.at(-1)).toMatchObject({ moves: [{ from: onCanvas('home', 1, 2) }] });
    expect(plain(id)).toMatchObject({ location: onCanvas(boardId, 5, 6) });

    dispatch(updateElement({ id, changes: { textContent: text('Hello'), color: 'RED' } }));
    const actions = [updateElement({ id, changes: { color: null } }), updateElement({ id, changes: { width: 40 } })];
    dispatch(createBatchAction({ actions, sync: true }));
    dispatch(moveElementsToTrash({ currentBoardId: boardId, elementId: id }));

    expect(isElementId(id)).toBe(true);
    expect(plain(id)).toMatchObject({
      _id: id,
      elementType: 'CARD',
      location: { parentId: `${boardId}-trash`, section: 'TRASH', position: { addedDate: expect.any(Number) } },
      content: { textContent: text('Hello'), color: null, width: 40 },
      meta: { creator: 'ada' },
    });

    const relayed = sent.map((action) => ({ ...JSON.parse(JSON.stringify(action)), remote: true }));
    expect(getElements(applyActions(start, ...relayed)).toJS()).toEqual(elements().toJS());
  });
});

describe('element records', () => {
  const note = () => buildElement({ id: 'a', content: { textContent: text('Hello'), media: { width: 1 } } });

  it.each([
    ['loading it again', loadElements([note()])],
    ['loading it from a persistent map', loadElements(buildElementMap(note()))],
    ['a load with a persistent payload', loadElements(fromJS({ a: note() }))],
    ['an equal update', updateElement({ id: 'a', changes: { textContent: text('Hello'), media: { width: 1 } } })],
    ['a move to where it is', moveElements({ moves: [{ id: 'a', location: onCanvas('board') }] })],
    ['an update of an unknown element', updateElement({ id: 'gone', changes: { width: 1 } })],
  ])('stay the same object after %s', (_name, action) => {
    const { dispatch, elements } = setUp(note());
    const before = elements();
    dispatch(action);
    expect(before.size).toBe(1);
    expect(elements()).toBe(before);
  });

  it("take over the author, time and version of somebody else's change", () => {
    const { dispatch, plain, elements } = setUp(note());
    const rename = (versionId: string) => updateElement({ id: 'a', changes: { title: 'Plan' }, meta: { versionId } });

    dispatch({ ...rename('x-2'), remote: true, user: { _id: 'bob' }, timestamp: 7 });
    expect(plain('a')?.meta).toEqual({ modifiedBy: 'bob', modifiedTime: 7, versionId: 'x-2' });

    dispatch(rename('x-3'));
    expect(getVersionId(elements().get('a'))).toBe('x-3');
  });

  it('change type, place and access, and leave the store', () => {
    const { dispatch, plain, elements, sent } = setUp(
      { id: 'a', elementType: 'COLUMN', content: { title: 'Plan' } },
      { id: 'b' },
    );

    dispatch(setElementType({ id: 'a', elementType: 'BOARD', changes: { inbox: 'OPEN' } }));
    dispatch(atomicMoveAndUpdate({ id: 'a', location: onCanvas('other'), changes: { locked: true } }));
    dispatch(updateElementAcl({ id: 'a', acl: { ada: 31, bob: 15 } }));
    dispatch(updateElementAcl({ id: 'a', acl: { ada: 31 } }));
    expect(plain('a')).toMatchObject({ elementType: 'BOARD', location: onCanvas('other') });
    expect(plain('a')?.content).toEqual({ title: 'Plan', inbox: 'OPEN', locked: true });
    expect(plain('a')?.acl).toEqual({ ada: 31 });

    dispatch(deleteElement({ id: 'a' }));
    dispatch(elementsPurge(['b'], ['board']));
    expect(elements().size).toBe(0);
    expect(sent).toMatchObject([
      { location: onCanvas('board') },
      { from: onCanvas('board') },
      { location: onCanvas('other') },
    ]);
  });
});

describe('placing', () => {
  const list = (...scores: number[]) =>
    scores.map((score, order) => ({ id: 'abc'.charAt(order), location: inList('list', score) }));
  const to = (id: string, index?: number) => ({ id, location: buildListLocation({ listId: 'list', index }) });

  it.each([
    ['down in its own list', [to('a', 2)], 'bac'],
    ['up in its own list', [to('c', 0)], 'cab'],
    ['to the end without an index', [to('y'), to('x')], 'abcyx'],
    ['in array order at one index', [to('y', 1), to('x', 1)], 'ayxbc'],
    ['at rising indexes', [to('x', 0), to('y', 1)], 'xyabc'],
    ['at separate places', [to('x', 3), to('y', 1)], 'aybcx'],
  ])('moves %s, with and without room between the scores', (_name, moves, expected) => {
    for (const scores of [
      [0, 10, 20],
      [1, 1 + Number.EPSILON, 1 + 2 * Number.EPSILON],
    ]) {
      const { dispatch, order } = setUp(...list(...scores), { id: 'x' }, { id: 'y' });
      dispatch(moveElements({ moves }));
      expect(order('list')).toBe(expected);
    }
  });

  it('puts a new element in front on a canvas and leaves a nudged one in its layer', () => {
    const { dispatch, order } = setUp(
      { id: 'a', location: onCanvas('board', 0, 0, 1) },
      { id: 'b', location: onCanvas('board', 0, 0, 2) },
    );
    const location = { ...onCanvas('board'), position: { x: 3, y: 3 } };
    dispatch(createNewElement({ id: 'c', elementType: 'CARD', location }));
    dispatch(moveElements({ moves: [{ id: 'a', location }] }));
    expect(order('board')).toBe('abc');
  });
});

describe('creating', () => {
  it("makes one batch in which an element's own options win", () => {
    const { dispatch, sent } = setUp();
    const card = { elementType: 'CARD', location: onCanvas('board') } as const;
    const elements = [
      { ...card, _id: 'a' },
      { ...card, id: 'b', sync: false, meta: { createdTime: 1 } },
    ];
    dispatch(createElements({ elements, timestamp: 5, transactionId: 9 }));

    expect(sent).toMatchObject([
      {
        payload: [
          { id: 'a', sync: true, transactionId: 9, meta: { createdTime: 5, modifiedBy: 'ada' } },
          { id: 'b', sync: false, transactionId: 9, meta: { createdTime: 1, modifiedTime: 5 } },
        ],
      },
    ]);
  });

  it('never repeats an id, even when the ticks run out within a second', () => {
    const { dispatch } = setUp();
    const getId = dispatch(reserveElementIds(8000));
    const ids = [...Array.from({ length: 8000 }, (_, order) => getId(order)), dispatch(getNewElementId())];
    expect(new Set(ids.filter(isElementId)).size).toBe(8001);
  });

  it('makes no id before the service has issued a client id', () => {
    const { dispatch } = createAppStore([createThunkMiddleware({})]);
    expect(() => dispatch(getNewElementId())).toThrow('current user');
  });
});

describe('copying', () => {
  it('ties a copied line to the copies and leaves publishing behind', () => {
    const { dispatch, plain } = setUp(
      { id: 'a', elementType: 'BOARD', content: { title: 'Plan', published: true } },
      { id: 'line', elementType: 'LINE', content: { start: { elementId: 'a' }, end: { elementId: 'outside' } } },
    );
    const requests = ['a', 'line'].map((id) => ({
      originalElementId: id,
      newElementId: `${id}2`,
      newElementLocation: onCanvas('board'),
    }));
    const copies = dispatch(createDuplicates(requests));

    expect(plain('a2')?.content).toMatchObject({ title: 'Plan' });
    expect(plain('a2')?.content).not.toHaveProperty('published');
    expect(plain('line2')?.content).toMatchObject({ start: { elementId: 'a2' }, end: { elementId: 'outside' } });
    expect(copies.filter(hasContentsToDuplicate)).toMatchObject([{ originalElementId: 'a', newElementId: 'a2' }]);
  });

  it('turns a copy into a clone without a text of its own, and back', () => {
    const content = { textContent: text('Hello'), width: 20 };
    const { dispatch, elements, plain } = setUp({ id: 'original' }, { id: 'copy', content });
    const conversion = convertToClone({ id: 'copy', originalElementId: 'original' });
    const revert = revertConvertToClone(elements(), conversion);

    dispatch(conversion);
    expect(getContent(elements().get('copy'))).toEqual({ linkTo: 'original', width: 20 });
    expect(plain('original')?.content).toEqual({ hasClones: true });

    if (revert) dispatch(revert);
    expect(plain('copy')?.elementType).toBe('CARD');
    expect(plain('copy')?.content).toEqual(content);
    expect(plain('original')?.content).toEqual({ hasClones: false });
  });
});
