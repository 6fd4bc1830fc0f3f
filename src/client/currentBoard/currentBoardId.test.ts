import { expect, it } from 'vitest';
import { applyActions, stateAfter } from '../testing/stateAfter.ts';
import { currentBoardIdSet, visibleBoardIdSet } from './currentBoardIdActions.ts';
import {
  getCurrentBoardId,
  getCurrentVisibleBoardId,
  getIsCurrentBoardRestored,
  isShowingTemplateSelector,
} from './currentBoardIdSelector.ts';

const showingTemplate = stateAfter(
  currentBoardIdSet({ boardId: 'a', restored: true }),
  visibleBoardIdSet({ boardId: 'template' }),
);

it('shows a template in place of the current board until a board is set again', () => {
  expect(getCurrentVisibleBoardId(showingTemplate)).toBe('template');

  const state = applyActions(showingTemplate, currentBoardIdSet({ boardId: 'a' }));
  expect(getCurrentVisibleBoardId(state)).toBe('a');
  expect(getIsCurrentBoardRestored(state)).toBe(false);
});

it.each([
  ['', 'a', true],
  ['template', 'template', false],
])('takes a view that names the board %j to be on %s', (currentBoardId, expected, isTemplate) => {
  expect(getCurrentBoardId(showingTemplate, { currentBoardId })).toBe(expected);
  expect(isShowingTemplateSelector(showingTemplate, { currentBoardId })).toBe(isTemplate);
});
