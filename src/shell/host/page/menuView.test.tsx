import { expect, it, vi } from 'vitest';
import type { Line } from '../bridge.ts';
import { catchAccelerators } from './menuView.ts';

it("takes the menu's keys before the page does, and keeps the browser's own only after it", () => {
  const line = { post: vi.fn<Line['post']>(), listen: vi.fn<Line['listen']>() };
  catchAccelerators(line);
  line.listen.mock.lastCall?.[0]({ menu: [], accelerators: { 'ctrl+l': 7, 'ctrl+j': null } });
  const heardByPage: [key: string, isPrevented: boolean][] = [];
  document.body.addEventListener('keydown', ({ key, defaultPrevented }) => heardByPage.push([key, defaultPrevented]));

  const press = (key: string) =>
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key, ctrlKey: true, bubbles: true, cancelable: true }));
  expect(['l', 'j', 'b'].map(press)).toEqual([false, false, true]);
  expect(heardByPage).toEqual([
    ['j', false],
    ['b', false],
  ]);
  expect(line.post.mock.calls).toEqual([[{ channel: 'menu', payload: 7 }]]);
});
