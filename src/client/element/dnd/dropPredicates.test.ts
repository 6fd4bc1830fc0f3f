import { NativeTypes } from 'react-dnd-html5-backend';
import { expect, it } from 'vitest';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { buildElementRecord } from '#common/elements/testing/elementBuilder.ts';
import { isAnnotation, isBoard, isFile, isLine } from '#common/elements/utils/elementTypeUtils.ts';
import { ACCESS_BITS } from '#common/permissions/permissionBitsConstants.ts';
import {
  hasValidDropPermissions,
  onlyTaskPredicate,
  preventAllElementPredicate,
  preventAnyElementPredicate,
  preventLinePredicate,
} from './dropPredicates.ts';
import { buildDropMonitor } from './testing/dropMonitor.ts';

const elements = (...types: ElementType[]) =>
  buildDropMonitor({ draggedElements: types.map((elementType) => buildElementRecord({ elementType })) });
const native = (type: string) => buildDropMonitor({}, { getItemType: () => type });

const notOnlyMarks = preventAllElementPredicate([isLine, isAnnotation]);
const noBoardsOrFiles = preventAnyElementPredicate([isBoard, isFile]);

it.each([
  ['nothing but refused kinds', notOnlyMarks, elements('LINE', 'ANNOTATION'), false],
  ['a refused kind in company', notOnlyMarks, elements('LINE', 'CARD'), true],
  ['one forbidden kind among others', noBoardsOrFiles, elements('CARD', 'BOARD'), false],
  ['a file from outside, as a file element', noBoardsOrFiles, native(NativeTypes.FILE), false],
  ['a text from outside, as a note', noBoardsOrFiles, native(NativeTypes.TEXT), true],
  ['a file where only lines are refused', preventLinePredicate, native(NativeTypes.FILE), true],
  ['to-do lists without headings among to-dos', onlyTaskPredicate, elements('TASK_LIST'), true],
  ['a note with a to-do among to-dos', onlyTaskPredicate, elements('TASK', 'CARD'), false],
  ['a text among to-dos', onlyTaskPredicate, native(NativeTypes.TEXT), false],
])('judges %s', (_name, predicate, monitor, expected) => {
  expect(predicate({ props: {}, monitor })).toBe(expected);
});

const { READ, WRITE, SAVE, FEEDBACK } = ACCESS_BITS;
const EDIT = READ | WRITE | SAVE;

it.each([
  ['CARD', { permissions: EDIT, elementPermissions: EDIT }, true],
  ['CARD', { permissions: EDIT, elementPermissions: READ | WRITE }, false],
  ['CARD', { permissions: EDIT, elementPermissions: EDIT, linkedElementPermissions: READ }, false],
  ['CARD', { permissions: FEEDBACK, elementPermissions: FEEDBACK }, false],
  ['COMMENT_THREAD', { permissions: FEEDBACK, elementPermissions: FEEDBACK }, true],
])('lets a %s be dropped with %j: %s', (type, permissions, expected) => {
  expect(hasValidDropPermissions(permissions, type)).toBe(expected);
});
