/*
 * Checks rules that decide about elements from their type, content, permissions and place in the
 * tree. The cases for the trash depend on the registered element types, so registration runs
 * before any test. The tree tests build small maps in which elements name their parents by id,
 * then walk them upwards or collect the boards that show a board.
 */
import { beforeAll, expect, it, vi } from 'vitest';
import { initialiseElementTypes } from '#server/app/components/elements/initialiseElementTypes.ts';
import { BoardSection, RootBoardType } from '../../boards/boardConstants.ts';
import { convertElementCountMapForRender } from '../elementCountsUtils.ts';
import { buildElement, buildElementMap, buildElementRecord, inList, onCanvas } from '../testing/elementBuilder.ts';
import { buildBoardHierarchies } from './boardHierarchyUtils.ts';
import { getElementPathIds, isElementInTrash, isElementOrphaned } from './elementBranchUtils.ts';
import { ensureElementPositionIsInteger } from './elementPositionUtils.ts';
import { canContentBePermanentlyDeleted, elementHasInterestingContentForTrash } from './elementTrashUtils.ts';
import { validateElementTypeEditPermission } from './elementTypePermissionsUtils.ts';

// Without registered definitions the trash rules would fall back to their defaults, and the table
// below would test those instead.
beforeAll(initialiseElementTypes);

// The two answers are not opposites. A board with its default title is neither worth keeping nor
// deletable, and an empty file is both. The label rows differ only in type: a line's own words do
// not count, a card's do.
it.each([
  ['CARD', { textContent: { type: 'doc', content: [{ type: 'paragraph' }] } }, false, true],
  ['CARD', { caption: 'x', showCaption: true }, true, false],
  ['CARD', { caption: 'x' }, false, true],
  ['DOCUMENT', { title: 'New Document' }, false, true],
  ['DOCUMENT', { title: 'Thesis' }, true, false],
  ['BOARD', { title: 'New Board' }, false, false],
  ['IMAGE', { image: {} }, false, true],
  ['TASK', { textContent: 'x' }, false, false],
  ['FILE', {}, true, true],
  ['LINE', { lineLabel: 'x', lineLabelEnabled: true }, false, true],
  ['CARD', { lineLabel: 'x', lineLabelEnabled: true }, true, false],
] as const)('a %s with %j is worth keeping: %s, may be deleted: %s', (elementType, content, isKept, isDeletable) => {
  const element = buildElementRecord({ elementType, content });
  expect(elementHasInterestingContentForTrash(element)).toBe(isKept);
  expect(canContentBePermanentlyDeleted(element)).toBe(isDeletable);
});

// All bits of -1 are set, so a bare bitwise test would allow everything; the expected answer is
// nothing.
it.each([
  [9, ['COMMENT_THREAD', 'REACTION']],
  [15, ['CARD', 'COMMENT_THREAD', 'REACTION']],
  [-1, []],
])('lets the permission value %i edit %j', (permissions, allowed) => {
  // REACTION is an update type and not an element type. The check takes any of these texts.
  const subjects = ['CARD', 'COMMENT_THREAD', 'REACTION'];
  expect(subjects.filter((subject) => validateElementTypeEditPermission(permissions, subject))).toEqual(allowed);
});

it('rounds a canvas position and leaves a whole one alone', () => {
  const whole = buildElement({ location: onCanvas('board', 4, -2, 0.5) });
  // Compares identity: a position that is already whole must not cause a copy.
  expect(ensureElementPositionIsInteger(whole)).toBe(whole);
  // Math.round takes halves upwards, so 3.5 becomes 4 and -2.5 becomes -2. The score of 0.5 must
  // survive unrounded.
  expect(ensureElementPositionIsInteger(buildElement({ location: onCanvas('board', 3.5, -2.5, 0.5) }))).toEqual(whole);
});

it('counts aliases as boards', () => {
  expect(convertElementCountMapForRender({ BOARD: 2, ALIAS: 3, CARD: 1 })).toEqual({ BOARD: 5, CARD: 1 });
  // A sum of zero leaves no BOARD entry behind.
  expect(convertElementCountMapForRender({ ALIAS: 0 })).toEqual({});
});

it('walks up through a trash to the root, and out of a loop', () => {
  vi.spyOn(console, 'warn').mockImplementationOnce(() => {});
  const elements = buildElementMap(
    { id: 'home', location: undefined, meta: { rootBoardType: RootBoardType.QUICK_NOTES } },
    { id: 'column', location: { parentId: 'home-trash', section: BoardSection.TRASH } },
    { id: 'note', location: inList('column') },
    { id: 'a', location: onCanvas('b') },
    { id: 'b', location: onCanvas('a') },
  );
  // The note is in the trash only through its column, whose parent is the trash.
  expect(['note', 'home'].map((id) => isElementInTrash(elements, id))).toEqual([true, false]);
  expect(['note', 'a'].map((id) => isElementOrphaned(elements, id))).toEqual([false, true]);
  // The path names each element of the loop once and stops before it would reach `a` again.
  expect(getElementPathIds(elements, 'a')).toEqual(['a', 'b']);
});

it('finds the boards that show a board, through columns and aliases', () => {
  const elements = buildElementMap(
    { id: 'column', elementType: 'COLUMN', location: onCanvas('home') },
    { id: 'plan', elementType: 'BOARD', location: inList('column') },
    { id: 'alias', elementType: 'ALIAS', location: onCanvas('other'), content: { linkTo: 'plan' } },
  );
  // `home` is reached through the column and `other` through the alias that links to the plan.
  expect(buildBoardHierarchies(elements.values())).toEqual({ plan: ['other', 'home'] });
});
