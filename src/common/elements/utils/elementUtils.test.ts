/*
 * Checks the element accessors, the helpers for locations and scores, the two ways of sorting, and
 * the media filter. Plain and persistent records go through the same expectations, so the
 * accessors cannot favour one form. The sorting cases set only the properties that matter to each
 * rule.
 */
import { describe, expect, it } from 'vitest';
import { boardMediaFilter } from '../../boards/boardMediaFilter.ts';
import type { QVElement } from '../elementModel.ts';
import { toElementRecord } from '../elementRecord.ts';
import { buildElement, buildElementMap, inList, onCanvas } from '../testing/elementBuilder.ts';
import { buildTrashLocation, getBoardIdFromTrashId, getHighestScore } from './elementLocationUtils.ts';
import { getElementId, getImage, getLocation, getScore, getTitle, getXPosition } from './elementPropertyUtils.ts';
import { canvasElementSorter, filterAndSortElementsInSection } from './elementSortUtils.ts';

describe('accessors', () => {
  const plain: QVElement = {
    _id: 'a',
    elementType: 'IMAGE',
    location: onCanvas('board', 3, 4),
    content: { image: { width: 9 } },
  };

  it.each([
    ['plain', plain],
    ['persistent', toElementRecord(plain)],
  ])('read a %s record', (_form, element) => {
    expect([getElementId(element), getXPosition(element), getScore(element), getTitle(element)]).toEqual([
      'a',
      3,
      0,
      undefined,
    ]);
    // Strict equality also compares the kind of object, so a persistent value that was not made
    // plain would fail.
    expect(getLocation(element)).toStrictEqual(onCanvas('board', 3, 4));
    expect(getImage(element)).toStrictEqual({ width: 9 });
    // Two reads must give the same object and not merely equal ones, so callers can compare by
    // identity.
    expect(getImage(element)).toBe(getImage(element));
  });

  it.each([undefined, null, {}])('answer nothing for %j', (element) => {
    expect([getElementId(element), getScore(element), getImage(element)]).toEqual([undefined, undefined, undefined]);
  });
});

it('leads from a trash location back to its board', () => {
  const location = buildTrashLocation({ currentBoardId: 'b1', addedDate: 5 });
  expect(location).toEqual({ parentId: 'b1-trash', section: 'TRASH', position: { addedDate: 5 } });
  // An id that belongs to no trash passes through unchanged.
  expect([location.parentId, 'b2'].map(getBoardIdFromTrashId)).toEqual(['b1', 'b2']);
});

// A search that started from 0 would wrongly answer 0 here. The element without a location must
// not count as 0 either.
it('finds the highest score among negative ones', () => {
  expect(getHighestScore([{ location: inList('list', -9) }, { location: inList('list', -2) }, {}])).toBe(-2);
});

describe('canvas stacking', () => {
  // Everything defaults to zero, so a pair ties on whatever its row leaves out.
  const at = ({ x = 0, y = 0, score = 0, modifiedTime = 0, locked = false }) =>
    buildElement({ location: onCanvas('board', x, y, score), meta: { modifiedTime }, content: { locked } });

  // Several rows let a later rule disagree, to prove which one comes first. With times 3 ms apart
  // the older element goes behind although it lies lower (y 9); with 2 ms the times tie and the
  // upper one goes behind, although it is newer and further right.
  it.each([
    ['a locked element, whatever its score', { locked: true, score: 9 }, { score: 1 }],
    ['the lower score, whatever its time', { score: 1, modifiedTime: 99 }, { score: 2 }],
    ['the one modified 3 ms earlier', { y: 9 }, { modifiedTime: 3 }],
    ['the upper one when times are within 2 ms', { x: 9, modifiedTime: 2 }, { y: 1 }],
    ['the left one of a row', { x: 1 }, { x: 2 }],
  ])('puts behind %s', (_name, back, front) => {
    // Both directions are tested, since a comparator must change its sign when its arguments are
    // swapped.
    expect(canvasElementSorter(at(back), at(front))).toBeLessThan(0);
    expect(canvasElementSorter(at(front), at(back))).toBeGreaterThan(0);
  });
});

it('lists the elements of one section by score', () => {
  // The higher score is inserted first, so insertion order cannot pass for sorting. 9 before 10
  // also shows that scores compare as numbers; as text, '10' would come first.
  const elements = buildElementMap(
    { id: 'b', location: inList('board', 10) },
    { id: 'on canvas' },
    { id: 'a', location: inList('board', 9) },
  );
  expect(filterAndSortElementsInSection({ elements, section: 'INBOX' }).map(getElementId).toArray()).toEqual([
    'a',
    'b',
  ]);
});

// The type and the content both matter: a file element needs an actual file, and a card does not
// become media by carrying one. An image counts even without content.
it.each<[Partial<QVElement>, boolean]>([
  [{ elementType: 'IMAGE' }, true],
  [{ elementType: 'FILE', content: { file: { size: 1 } } }, true],
  [{ elementType: 'FILE', content: { file: null } }, false],
  [{ elementType: 'CARD', content: { file: { size: 1 } } }, false],
])('counts %j as media: %s', (element, expected) => {
  expect(boardMediaFilter(element)).toBe(expected);
});
