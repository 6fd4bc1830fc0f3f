import { afterEach, expect, it, vi } from 'vitest';
import { platformSingleton } from '#client/platform/platformSingleton.ts';
import { focusFakeInput } from '#client/utils/dom/touchScreenFocusUtils.ts';
import { announceBrowserKeyboard, followKeyboardHeight } from '#client/utils/keyboard/virtualKeyboardEvents.ts';
import { getVirtualKeyboardHeight } from '#client/utils/keyboard/virtualKeyboardHeight.ts';
import { getTargetScrollToElement } from './scrollToElementUtils.ts';

afterEach(() => vi.unstubAllGlobals());

it.each([
  ['centres a small element above the keyboard', [1000, 1000, 200, 100], undefined, { left: 900, top: 850 }],
  ['shows the beginning of a large one', [1000, 1000, 600, 900], undefined, { left: 950, top: 950 }],
  ['goes to where a large one was touched', [500, 500, 900, 900], { x: 300, y: 700 }, { left: 700, top: 950 }],
  ['stops at the right edge of that', [100, 500, 500, 900], { x: 300, y: 700 }, { left: 250, top: 950 }],
  ['stays within the range', [0, 2950, 50, 50], undefined, { left: 0, top: 2250 }],
] as const)('the scroll target %s', (_name, box, touchPoint, expected) => {
  vi.stubGlobal('innerHeight', 800);
  const scrollable = Object.defineProperties(document.createElement('div'), {
    scrollLeft: { value: 500 },
    scrollTop: { value: 500 },
    scrollWidth: { value: 3000 },
    scrollHeight: { value: 3000 },
    getBoundingClientRect: { value: () => new DOMRect(0, 50, 400, 750) },
  });
  const request = { elementRect: new DOMRect(...box), touchPoint, coveredHeight: 350 };
  expect(getTargetScrollToElement(scrollable, request)).toEqual(expected);
});

it('has one fake input, on touch screens only, which takes no typing once the keyboard is up', async () => {
  const addContainer = () => document.body.appendChild(document.createElement('div'));
  const focusIn = (container: Element) => focusFakeInput({ x: 0, y: 0 }, container);
  const isTouch = vi.spyOn(platformSingleton.features, 'isTouch', 'get').mockReturnValue(false);
  focusIn(addContainer());
  expect(document.querySelector('input')).toBeNull();

  isTouch.mockReturnValue(true);
  const second = addContainer();
  focusIn(addContainer());
  focusIn(second);
  expect([...document.querySelectorAll('input')]).toEqual([second.firstChild]);
  expect(document.activeElement).toHaveProperty('readOnly', false);
  await vi.waitFor(() => expect(document.activeElement).toHaveProperty('readOnly', true));
});

it.each([
  ['a keyboard', { height: 500 }, 300],
  ['a keyboard that has pushed the page up', { height: 500, offsetTop: 100 }, 200],
  ['the address bar', { height: 740 }, 0],
  ['a zoomed page', { height: 400, scale: 2 }, 0],
])("reads a browser's viewport under %s", (_name, change, expected) => {
  const viewport = Object.assign(new EventTarget(), { height: 800, scale: 1, offsetTop: 0 });
  vi.stubGlobal('innerHeight', 800).stubGlobal('visualViewport', viewport);
  const listening = new AbortController();
  followKeyboardHeight(listening.signal);
  announceBrowserKeyboard(listening.signal);

  Object.assign(viewport, change).dispatchEvent(new Event('resize'));
  expect(getVirtualKeyboardHeight()).toBe(expected);
  expect(document.body.classList.contains('keyboard-open')).toBe(expected > 0);
  listening.abort();
});
