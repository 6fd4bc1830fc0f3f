import { afterEach, expect, it, vi } from 'vitest';
import type { Notification } from './notificationModel.ts';
import { spaceNotices } from './spaceNotices.ts';

afterEach(() => vi.useRealTimers());

it('tells of a quick talk at once, and then every ten seconds of its latest word', () => {
  vi.useFakeTimers();
  const notices = spaceNotices();
  const told: string[] = [];
  const say = (words: string, details: Notification['details'], userId = 'ann', type = 'COMMENT') =>
    notices.add({ userId, type, details } as Notification, () => told.push(words));
  const oak = { commentThreadIds: ['oak'] };

  say('Oak?', oak);
  say('Or pine?', oak);
  say('Or ash?', oak);
  say('Another thread', { commentThreadIds: ['oak', 'gate'] });
  say('Another person', oak, 'bob');
  say('@Ann', oak, 'ann', 'MENTION');
  say('A board', {});
  say('A board', {});
  expect(told.splice(0)).toEqual(['Oak?', 'Another thread', 'Another person', '@Ann', 'A board', 'A board']);

  vi.advanceTimersByTime(10_000);
  say('Or elm?', oak);
  expect(told.splice(0)).toEqual(['Or ash?']);
  vi.advanceTimersByTime(10_000);
  expect(told.splice(0)).toEqual(['Or elm?']);

  vi.advanceTimersByTime(10_000);
  say('Elm it is.', oak);
  expect(told).toEqual(['Elm it is.']);
});
