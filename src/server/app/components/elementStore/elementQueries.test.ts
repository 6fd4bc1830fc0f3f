import { expect, it } from 'vitest';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { startTestService } from '#server/testing/testService.ts';

it('finds what lies within an element through boards and columns, but not through what is deleted', async () => {
  const { seed, stores, signUp } = await startTestService();
  const { homeId } = await signUp();
  const addBoard = (parentId: string, aclId: string) =>
    seed.add('BOARD', parentId, { acl: { [aclId]: PERMISSION_VALUES.READ_ONLY } });
  const addClone = (parentId: string, linkTo: string) => seed.add('CLONE', parentId, { content: { linkTo } });

  const column = seed.add('COLUMN', homeId);
  const plan = addBoard(column, 'ann');
  const shelf = seed.add('COLUMN', plan);
  const draft = addBoard(shelf, 'ben');
  const gone = addBoard(plan, 'cem');
  const lost = addBoard(gone, 'dee');
  for (const [place, original] of [
    [column, 'a'],
    [shelf, 'b'],
    [draft, 'c'],
    [gone, 'd'],
  ] as const)
    addClone(place, original);
  seed.add('ALIAS', plan, { content: { linkTo: plan } });
  seed.add('ALIAS', homeId, { content: { linkTo: draft } });
  const { elements } = stores;
  seed.move(gone, plan, 'DELETED');

  expect({
    count: elements.countWithin(column),
    offBoards: elements.countOffBoards(column),
    boards: elements.getBoardIdsWithin(column).sort(),
    records: elements
      .getBoardsWithin([column])
      .map(({ _id }) => _id)
      .sort(),
    originals: elements.getOriginalIdsWithin(column).sort(),
    named: elements.getNamedWithin(column).sort(),
    withShortcuts: elements.getBoardsWithShortcutsFromOutside([column]).map(({ _id }) => _id),
  }).toEqual({
    count: 9.1,
    offBoards: 2,
    boards: [plan, draft].sort(),
    records: [plan, draft].sort(),
    originals: ['a', 'b', 'c'],
    named: ['ann', 'ben', 'cem', 'dee'],
    withShortcuts: [draft],
  });
  expect(elements.getBoardIdsWithin(lost)).toEqual([lost]);
});
