/*
 * Runs the picture keeper against a fake clock, network and cache, with the database replaced by
 * an array of elements. Each test adds elements, lets the quiet time pass and compares the ids of
 * the pictures that the fake cache then holds.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { QVElement } from '#common/elements/elementModel.ts';
import { buildElement, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import type { ElementDatabase } from './elementWriter.ts';
import { createPictureKeeper } from './pictureKeeper.ts';

/**
 * One byte that claims to be 20 million. With room for 50 million, the rest falls from 50 to 30 to
 * 10 to -10, so three pictures are kept and a fourth is not.
 */
const PICTURE = Object.defineProperty(new Blob(['x']), 'size', { value: 20e6 });

const photo = (id: string) =>
  buildElement({
    id,
    _id: id,
    elementType: 'IMAGE',
    location: onCanvas('board'),
    content: { image: { regular: `http://earlier.example/storage/${id}/regular.webp` } },
  });

/** What the device keeps. Nothing: unsent work has taken the room. */
let kept: Map<string, Response> | undefined;

function start(...elements: QVElement[]) {
  const handle = createPictureKeeper({
    getAllElementsInBatchesFromQvObjectsIdb: async (onBatch: (batch: QVElement[]) => void) => onBatch(elements),
  } as ElementDatabase);
  handle({ type: 'INITIALISE_WORKER', payload: { debugSettings: {}, filesOrigin: 'http://files' } });
  return {
    add(...added: QVElement[]) {
      // The next round reads the database afresh, so the new elements have to be in it as well as
      // in the action.
      elements.push(...added);
      const elementIds = added.map(({ _id = '' }) => _id);
      handle({ type: 'ACTION', payload: { type: 'AddElements', actionType: '', elementIds, elements: added } });
    },
  };
}

const listKept = async () => {
  // Just over the keeper's quiet time of ten seconds, so the delayed round has run.
  await vi.advanceTimersByTimeAsync(11_000);
  return kept && [...kept.keys()].map((path) => path.split('/')[2]);
};

beforeEach(() => {
  vi.useFakeTimers();
  kept = undefined;
  // The keeper deletes by full address for stale entries and by bare path for those without room.
  // Both come down to the same key here.
  const toPath = (url: string) => new URL(url, 'http://page').pathname;
  vi.stubGlobal('fetch', async () => ({ ok: true, blob: async () => PICTURE }));
  vi.stubGlobal('caches', {
    has: async () => !!kept,
    async open() {
      // Opening creates the cache, as in a browser, so a keeper that opened it without asking
      // first would bring it back.
      kept ??= new Map();
      return {
        keys: async () => [...(kept?.keys() ?? [])].map((path) => ({ url: `http://page${path}` })),
        match: async (path: string) => kept?.get(path),
        put: async (path: string, picture: Response) => kept?.set(path, picture),
        delete: async (url: string) => kept?.delete(toPath(url)),
      };
    },
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('keeps the latest pictures when there are more than the device is to hold', async () => {
  const { add } = start(photo('a'), photo('b'), photo('c'), photo('d'));
  expect(await listKept()).toEqual(['d', 'c', 'b']);
  add(photo('e'));
  // The round goes e, d, c, b, a: the room is used up after c, so b is deleted. The order shown is
  // that of insertion, which puts e last.
  expect(await listKept()).toEqual(['d', 'c', 'e']);
});

it('leaves the room to unsent work that has needed it', async () => {
  const { add } = start(photo('a'));
  expect(await listKept()).toEqual(['a']);
  // Stands for the whole cache being deleted. The keeper has begun by now, so it takes the absence
  // as a sign to stop.
  kept = undefined;
  add(photo('b'));
  expect(await listKept()).toBeUndefined();
});
