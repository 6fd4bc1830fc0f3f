/*
 * Checks the steps from one to-do to the next and back, through nesting, past a note and at the
 * ends of a list.
 */
import { expect, it } from 'vitest';
import { buildElementMap, inList } from '../elements/testing/elementBuilder.ts';
import { getElementId } from '../elements/utils/elementPropertyUtils.ts';
import { getNextTask, getPreviousTask } from './taskListUtils.ts';

const elements = buildElementMap(
  { id: 'list', elementType: 'TASK_LIST' },
  { id: 'A', elementType: 'TASK', location: inList('list', 1) },
  { id: 'B', elementType: 'TASK', location: inList('A') },
  { id: 'note', location: inList('list', 2) },
  { id: 'C', elementType: 'TASK', location: inList('list', 3) },
  { id: 'empty list', elementType: 'TASK_LIST' },
  { id: 'own parent', elementType: 'TASK', location: inList('own parent') },
);
/**
 * The children of `list` stand out of order here, so the steps only come out right once they are
 * sorted.
 */
const elementGraph = { list: ['C', 'note', 'A'], A: ['B'] };

// The list is not among its own descendants, so its index is -1: forward starts at A, backward at
// C.
it.each([
  ['A', 'C', 'B'],
  ['B', 'A', 'C'],
  ['C', 'B', undefined],
  ['list', 'C', 'A'],
  ['empty list', undefined, undefined],
  ['own parent', undefined, undefined],
])('steps from %s back to %s and on to %s', (elementId, previous, next) => {
  const step = { elements, elementGraph, elementId };
  expect([getPreviousTask(step), getNextTask(step)].map(getElementId)).toEqual([previous, next]);
});
