import { describe, expect, it, vi } from 'vitest';
import { currentBoardIdSet } from '#client/currentBoard/currentBoardIdActions.ts';
import type { QVElement } from '#common/elements/elementModel.ts';
import { buildElement, inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import type { MessageToWindow, PersistenceLayerAction } from '../utils/persistenceLayerCommunicationTypes.ts';
import type { ElementDatabase } from './elementWriter.ts';
import { createPersistenceLayer } from './persistenceLayer.ts';

const element = (id: string, fields: Partial<QVElement>) => buildElement({ id, _id: id, ...fields });

const CARD = element('card', { elementType: 'CARD', location: inList('column') });
const STORED = [
  element('home', { elementType: 'BOARD', location: undefined }),
  element('alias', { elementType: 'ALIAS', location: onCanvas('home'), content: { linkTo: 'board' } }),
  element('board', { elementType: 'BOARD', location: onCanvas('elsewhere') }),
  element('column', { elementType: 'COLUMN', location: onCanvas('board') }),
  element('trashed', { elementType: 'CARD', location: { ...onCanvas('board'), section: 'TRASH' } }),
  CARD,
];

function startWorker(overrides: Partial<ElementDatabase> = {}) {
  const records = new Map<unknown, QVElement>(STORED.map((record) => [record._id, record]));
  const database: ElementDatabase = {
    getAllElementsInBatchesFromQvObjectsIdb: async (onBatch) => onBatch([...records.values()]),
    getElementsFromQvObjectsIdb: async (ids) => ids.map((id) => records.get(id)),
    addMultipleElementsToQvObjectsIdb: async (added) => {
      for (const record of added) records.set(record._id, record);
    },
    deleteMultipleElementsFromQvObjectsIdb: async (ids) => {
      for (const id of ids) records.delete(id);
    },
    clearAllElementsFromQvObjectsIdb: async () => records.clear(),
    ...overrides,
  };
  const posted: MessageToWindow[] = [];
  const handle = createPersistenceLayer(database, (message) => posted.push(message));

  return {
    records,
    posted,
    act: (payload: PersistenceLayerAction) => handle({ type: 'ACTION', payload }),
    flush: () => handle({ type: 'FLUSH_REQUEST', requestId: 'r' }).then(() => posted.at(-1)),
    async fetchIds(...boardIds: string[]) {
      await handle({ type: 'FETCH_BOARDS_REQUEST', requestId: 'r', payload: { boardIds } });
      const answer = posted.at(-1);
      return answer?.type === 'FETCH_BOARDS_RESPONSE' ? answer.payload.elements.map(({ _id }) => _id) : answer?.type;
    },
  };
}

const PUT_CARD: PersistenceLayerAction = {
  type: 'AddElements',
  actionType: '',
  elementIds: ['card'],
  elements: [CARD],
};

describe('the persistence worker', () => {
  it('counts what the boards on the current board show, and posts only changes', async () => {
    const { act, posted } = startWorker();
    await act(currentBoardIdSet({ boardId: 'home' }));
    await act(PUT_CARD);

    const counts = { COLUMN: 1, CARD: 1 };
    const data = { elementCountsMap: { alias: counts, board: counts } };
    expect(posted).toEqual([{ type: 'ACTION', action: { type: 'SELECTORS_CACHE_UPDATE', data } }]);
  });

  it.each([
    [['board'], ['board', 'column', 'card']],
    [['home'], ['home', 'alias', 'board']],
    [['unknown'], 'FETCH_BOARDS_ERROR'],
    [[], 'FETCH_BOARDS_ERROR'],
  ])('answers the request for %j with %j', async (boardIds, expected) => {
    expect(await startWorker().fetchIds(...boardIds)).toEqual(expected);
  });

  it('refuses a board whose record it failed to write, until that is written again', async () => {
    const add = vi.fn().mockRejectedValueOnce(new Error('Quota exceeded')).mockResolvedValue(undefined);
    const { act, fetchIds, flush } = startWorker({ addMultipleElementsToQvObjectsIdb: add });

    await act(PUT_CARD);
    expect(await fetchIds('board')).toBe('FETCH_BOARDS_ERROR');
    expect(await fetchIds('home')).toContain('alias');
    expect(await flush()).toMatchObject({ payload: { isComplete: false } });

    await act(PUT_CARD);
    expect(await fetchIds('board')).toContain('card');
    expect(await flush()).toMatchObject({ payload: { isComplete: true } });
  });

  it('refuses a board of which another tab has removed a part', async () => {
    const { records, fetchIds } = startWorker();
    records.delete('card');
    expect(await fetchIds('board')).toBe('FETCH_BOARDS_ERROR');
  });

  it('answers although the database cannot be read', async () => {
    vi.spyOn(console, 'error').mockImplementationOnce(() => {});
    const { fetchIds } = startWorker({ getAllElementsInBatchesFromQvObjectsIdb: () => Promise.reject(new Error()) });
    expect(await fetchIds('board')).toBe('FETCH_BOARDS_ERROR');
  });
});
