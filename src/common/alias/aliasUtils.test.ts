/*
 * Builds an alias from a board as it once was and resolves it against the board of today, or none,
 * to see which title wins.
 */
import { expect, it } from 'vitest';
import { buildElementRecord } from '../elements/testing/elementBuilder.ts';
import { getAliasContentFromBoard, getBoardContentFromAlias } from './aliasUtils.ts';

/**
 * The secondary color is there to be left out: the alias has none of its own, so `null` is
 * expected.
 */
const board = (title: string) =>
  buildElementRecord({ elementType: 'BOARD', content: { title, secondaryColor: 'red', icon: { id: 1 } } });

it.each([
  ['its own title first', 'Own', board('Now'), 'Own'],
  ['the current title of its board', '', board('Now'), 'Now'],
  ['the recorded title while the board is missing', null, undefined, 'Then'],
])('shows for an alias %s', (_name, title, linkedBoard, expected) => {
  const alias = buildElementRecord({
    elementType: 'ALIAS',
    content: { ...getAliasContentFromBoard(board('Then')), title },
  });
  expect(getBoardContentFromAlias(alias, linkedBoard)).toEqual({
    title: expected,
    secondaryColor: null,
    icon: { id: 1 },
  });
});
