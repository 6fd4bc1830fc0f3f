import { expect, it, vi } from 'vitest';
import {
  breadthFirstTraversal,
  depthFirstTraversal,
  getConnectedGroups,
  getDescendantIds,
  getSubGraph,
  isDescendantId,
  simpleDepthFirstTraversal,
} from './graphUtils.ts';
import { getFullPath } from './treeUtils.ts';

const cyclic = { a: ['b', 'c'], b: ['d'], d: ['a'] };

it.each([
  ['depth first', depthFirstTraversal(cyclic, 'a'), 'a0 b1 d2 c1'],
  ['depth first to a limit', depthFirstTraversal(cyclic, 'a', { maxDepth: 1 }), 'a0 b1 c1'],
  ['past a closed id', depthFirstTraversal(cyclic, 'a', { traversalPredicateFn: (id) => id !== 'b' }), 'a0 b1 c1'],
  ['around visited ids', depthFirstTraversal(cyclic, 'a', { visited: { b: true }, depth: 3 }), 'a3 c4'],
  ['breadth first', breadthFirstTraversal(cyclic, 'a'), 'a0 b1 c1 d2'],
  ['breadth first to a limit', breadthFirstTraversal(cyclic, 'a', 1), 'a0 b1 c1'],
])('walks %s', (_name, entries, expected) => {
  expect(entries.map(({ id, depth }) => id + depth).join(' ')).toBe(expected);
});

it('reaches every id of a cycle once', () => {
  expect(simpleDepthFirstTraversal(cyclic, 'b')).toEqual(['b', 'd', 'a', 'c']);
  expect(getDescendantIds(cyclic, 'a')).toEqual(['b', 'd', 'c']);
  expect(isDescendantId(cyclic, 'a', 'a')).toBe(false);
  expect(getSubGraph({ ...cyclic, apart: ['a'] }, 'b')).toEqual({ ...cyclic, c: [] });
});

it('puts an id into each group that reaches it', () => {
  expect(getConnectedGroups({ a: ['c'], b: ['c'], c: [] }).map((ids) => ids.join(''))).toEqual(['ac', 'bc']);
});

it('lists ancestors nearest first and warns only of a cycle', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  expect(getFullPath({ c: 'b', b: 'a', a: null }, 'c')).toEqual(['c', 'b', 'a']);
  expect(getFullPath({ x: 'p', p: 'q', q: 'p' }, 'x')).toEqual(['x', 'p', 'q']);
  expect(warn).toHaveBeenCalledOnce();
  warn.mockRestore();
});
