import { expect, it } from 'vitest';
import type { AdminElement } from '#common/api/adminApi.ts';
import type { BoardSection } from '#common/boards/boardConstants.ts';
import { getStatusMarks } from './getStatusMarks.ts';

const board = (parentId: string, section: BoardSection = 'CANVAS'): AdminElement => ({
  _id: '',
  elementType: 'BOARD',
  contentSummary: '',
  location: { parentId, section },
});

const elements = {
  home: { ...board(''), location: undefined, meta: { rootBoardType: 'WORKSPACE' }, acl: { ann: 31 } },
  trashed: board('home-trash', 'TRASH'),
  deleted: board('home', 'DELETED'),
  left: board('deleted'),
} satisfies Record<string, AdminElement>;

it.each([
  ['home', 'ann', ['Root board', 'Edit access']],
  ['home', 'eve', ['Root board', 'Access denied']],
  ['trashed', 'eve', ['Trashed']],
  ['deleted', 'ann', ['Deleted']],
  ['left', 'ann', ['Orphaned']],
])('marks %s for %s as %j', (id, userId, marks) => {
  expect(getStatusMarks(elements, id, userId)).toEqual(marks);
});
