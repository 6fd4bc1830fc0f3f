import { expect, it } from 'vitest';
import { createBoardStore } from '../../testing/boardStore.ts';
import { getElementToFocus } from './focusModeUtils.ts';

it.each([
  ['video', 'film'],
  ['.controls', undefined],
  ['span', undefined],
  ['.icon', undefined],
])('takes a click on the %s of a film for %s', (selector, focusedId) => {
  const { getState } = createBoardStore(
    { id: 'film', elementType: 'FILE' },
    { id: 'icon', elementType: 'FILE', content: { displayMode: 'ICON_VIEW' } },
  );
  document.body.innerHTML = `<main class="Main"><div data-element-id="film">
    <video></video><div class="controls" data-no-drag><span></span></div>
  </div><div class="icon" data-element-id="icon"></div></main>`;
  const node = document.querySelector(selector);
  let found: string | undefined;
  node?.addEventListener('click', (event) => {
    found = getElementToFocus(getState(), event as MouseEvent);
  });
  node?.dispatchEvent(new MouseEvent('click'));
  expect(found).toBe(focusedId);
});
