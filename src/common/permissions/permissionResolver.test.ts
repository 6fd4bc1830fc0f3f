import { describe, expect, it } from 'vitest';
import type { ElementAcl, QVElement } from '../elements/elementModel.ts';
import { ElementType } from '../elements/elementTypes.ts';
import { buildElement, buildElementMap, onCanvas } from '../elements/testing/elementBuilder.ts';
import { ACCESS_BITS } from './permissionBitsConstants.ts';
import {
  getUserPermissionsForElement,
  isEditorByName,
  isPasswordRequired,
  type PermissionHolder,
  resolvePermission,
} from './permissionResolver.ts';

const { BLOCKED } = ACCESS_BITS;

const board = (id: string, parentId: string | null, acl: ElementAcl, content = {}): Partial<QVElement> => ({
  id,
  elementType: ElementType.BOARD_TYPE,
  location: parentId ? onCanvas(parentId) : undefined,
  acl,
  content,
});
const note = (id: string, parentId: string, acl?: ElementAcl) => ({ id, location: onCanvas(parentId), acl });

const elements = [
  board('home', null, { ann: 31 }),
  board('project', 'home', { ann: 31, bob: 15, cy: 1, dee: 15, eve: BLOCKED, viewLink: 1, talkLink: 9, editLink: 15 }),
  board('inner', 'project', { bob: 1, dee: BLOCKED, eve: 9, editLink: BLOCKED }),
  board('handedOver', 'project', { bob: 31 }),
  board('takenByBob', 'handedOver', { ann: 31, fay: 15 }),
  board('takenByCy', 'ownOfCy', { ann: 31 }),
  board('ownOfCy', 'project', { cy: 31 }),
  board('template', 'home', { eve: BLOCKED }, { isPublicTemplate: true }),
  board('templatePage', 'template', {}),
  board('loopA', 'loopB', { ann: 31 }),
  board('loopB', 'loopA', { bob: 15 }),
  { id: 'column', elementType: ElementType.COLUMN_TYPE, location: onCanvas('project') },
  note('inColumn', 'column'),
  note('inInner', 'inner'),
  note('inBoardTrash', 'project-trash'),
  note('inColumnTrash', 'column-trash'),
  note('withOwnAcl', 'project', { zed: 31 }),
  note('orphan', 'missing'),
];

const rows = elements.map(buildElement);
const findRow = (id: string) => rows.find((row) => row.id === id);
const records = buildElementMap(...elements);

/** A link id that ends in "?" still waits for its password. */
const holder = (userId: string | null, ...linkIds: string[]): PermissionHolder => ({
  userId,
  links: linkIds.map((id) => ({ aclId: id.replace('?', ''), isLocked: id.endsWith('?') })),
});

describe('the value held on an element', () => {
  it.each([
    ['the owner owns what is nested', 'inInner', holder('ann'), 31],
    ['a grant reaches through a column', 'inColumn', holder('bob'), 15],
    ['a grant does not reach upwards', 'home', holder('bob'), 0],
    ['the nearest entry decides, also when it is lower', 'inInner', holder('bob'), 1],
    ["a board's trash belongs to the board", 'inBoardTrash', holder('bob'), 15],
    ["a column's trash belongs to its board", 'inColumnTrash', holder('cy'), 1],
    ['a trash id stands for its board', 'project-trash', holder('bob'), 15],
    ['only boards grant', 'withOwnAcl', holder('zed'), 0],
    ['a block ends an inherited right', 'inInner', holder('dee'), BLOCKED],
    ['a nearer grant lifts a block', 'inInner', holder('eve'), 9],
    ['no link gets round a block', 'inColumn', holder('eve', 'editLink'), BLOCKED],
    ['a guest holds nothing', 'project', holder(null), 0],
    ['a link opens nested boards', 'inInner', holder(null, 'viewLink'), 1],
    ['a link opens nothing above its board', 'home', holder(null, 'editLink'), 0],
    ['several grants add up', 'project', holder('cy', 'talkLink', 'viewLink'), 9],
    ['a blocked link leaves other grants alone', 'inner', holder('cy', 'editLink'), 1],
    ['a link counts only after its password', 'project', holder('cy', 'editLink?'), 1],
    ['the nearest owner owns', 'handedOver', holder('bob'), 31],
    ['the owner further up only edits', 'handedOver', holder('ann'), 15],
    ['signed-in users read public templates', 'templatePage', holder('zed'), 1],
    ['guests do not', 'templatePage', holder(null), 0],
    ['nor do blocked users', 'templatePage', holder('eve'), BLOCKED],
    ['a cycle is walked once', 'loopA', holder('bob'), 15],
    ['a cycle gives strangers nothing', 'loopA', holder('zed'), 0],
    ['a missing parent gives nothing', 'orphan', holder('ann'), 0],
    ['nor does a missing element', 'missing', holder('ann'), 0],
  ])('%s', (_, elementId, asker, expected) => {
    expect(resolvePermission(findRow, elementId, asker)).toBe(expected);
    expect(getUserPermissionsForElement(records, elementId, asker)).toBe(expected);
  });
});

it.each([
  ['the owner, on boards inside', 'inner', 'ann', true],
  ['who is named on a board around it', 'column', 'bob', true],
  ['who is named on it for less', 'inner', 'bob', false],
  ['who was removed from it', 'inner', 'dee', false],
  ['who may only read', 'project', 'cy', false],
  ['a guest', 'project', null, false],
  ['who is named where somebody has put a board of their own', 'handedOver', 'ann', false],
  ['who is named further out by the same owner', 'takenByBob', 'bob', true],
  ['who may only read there, and has taken it to a board of their own', 'takenByCy', 'cy', false],
])('lets %s decide about the people of a board or not', (_, boardId, userId, expected) => {
  expect(isEditorByName(findRow, boardId, userId)).toBe(expected);
});

it.each([
  ['a guest with a locked link', 'inInner', holder(null, 'viewLink?'), true],
  ['a guest who gave it', 'inInner', holder(null, 'viewLink'), false],
  ['somebody who reads anyway', 'project', holder('cy', 'editLink?'), false],
  ['a blocked user', 'project', holder('eve', 'viewLink?'), false],
  ['a link to another board', 'home', holder(null, 'viewLink?'), false],
])('asks %s on %s for the password or not', (_, elementId, asker, expected) => {
  expect(isPasswordRequired(findRow, elementId, asker)).toBe(expected);
});
