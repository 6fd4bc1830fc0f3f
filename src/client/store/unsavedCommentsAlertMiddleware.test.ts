import { createMemoryHistory } from 'history';
import { expect, it, vi } from 'vitest';
import { bindHistoryToStore } from '../routing/historyBinding.ts';
import { getLocation } from '../routing/routingSelector.ts';
import { createAppStore } from './createAppStore.ts';
import { createUnsavedCommentsAlertMiddleware } from './unsavedCommentsAlertMiddleware.ts';

it.each([
  [0, false, [], '/other'],
  [1, true, ['You have an unsaved comment. Do you want to discard it?'], '/other'],
  [2, false, ['You have unsaved comments. Do you want to discard them?'], '/board'],
  [1, false, [], '/element/document'],
  [1, false, [], '/account/settings'],
])('with %i drafts and the answer %s asks %j and ends at %s', (count, answer, questions, path) => {
  const getCount = vi.fn(() => 0);
  const confirm = vi.fn((_question: string) => answer);
  const store = createAppStore([createUnsavedCommentsAlertMiddleware(getCount, confirm)]);
  const history = createMemoryHistory({ initialEntries: ['/board'] });
  bindHistoryToStore(history, store, () => history.index);
  getCount.mockReturnValue(count);

  history.push(path === '/board' ? '/other' : path);

  expect(confirm.mock.calls.flat()).toEqual(questions);
  expect([history.location.pathname, getLocation(store.getState())?.pathname]).toEqual([path, path]);
});
