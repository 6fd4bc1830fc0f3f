import { act, render } from '@testing-library/react';
import { Provider } from 'react-redux';
import { expect, it, onTestFinished, vi } from 'vitest';
import { commentsTypingPing } from '#common/comments/commentActions.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { CommentActivity } from './CommentActivity.tsx';

it('shows others as typing until their last ping is 20 seconds old, and never this user', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const store = createBoardStore();
  const { container } = render(
    <Provider store={store}>
      <CommentActivity threadId="thread" hasComments />
    </Provider>,
  );
  const ping = (_id: string) =>
    act(() => void store.dispatch({ ...commentsTypingPing({ threadId: 'thread' }), user: { _id }, remote: true }));
  const countAfter = (milliseconds: number) => {
    act(() => void vi.advanceTimersByTime(milliseconds));
    return container.querySelectorAll('.CommentLine').length;
  };

  ping('ada');
  ping('bo');
  expect(countAfter(5000)).toBe(1);
  ping('cy');
  expect([countAfter(14_999), countAfter(1), countAfter(5000)]).toEqual([2, 1, 0]);
});
