/*
 * Checks scrolling into view, the wait for a transition, style addresses, SVG cleaning and data
 * URIs. The fake timers around each test also drive the animation frames, so a scroll can be
 * stepped frame by frame or run to its end. The scrolling tests supply the parent's rectangle
 * themselves, since a detached element has no layout to measure.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { animateScrollIntoView } from './animation/animateScrollIntoView.ts';
import { toCssUrl } from './cssUtil.ts';
import { dataUriToFile } from './dataUriUtils.ts';
import { runOnTransitionEndWithTimeout } from './dom/runOnTransitionEndWithTimeout.ts';
import { cleanEncodedSvgForInnerHtml } from './svgUtils.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('scrolls just far enough to show a rectangle with its margin, and then no more', () => {
  const scrollableParent = document.createElement('div');
  scrollableParent.getBoundingClientRect = () => new DOMRect(0, 0, 300, 200);
  const request = {
    scrollableParent,
    targetRect: { top: 1150, bottom: 1190, left: 0, right: 50 },
    margins: { bottom: 10 },
  };

  // The lower edge with its margin lies at 1190 + 10 = 1200 and the view is 200 high, so the
  // scroll has to end at 1000.
  animateScrollIntoView(request);
  vi.advanceTimersToNextFrame();
  expect([scrollableParent.scrollTop, scrollableParent.className]).toEqual([300, 'is-scrolling']);
  vi.runAllTimers();
  expect([scrollableParent.scrollTop, scrollableParent.className]).toEqual([1000, '']);
  // The rectangle is in view by now, so the same request has nothing left to start.
  expect(animateScrollIntoView(request)).toBeUndefined();
});

it('gives way to the scroll of somebody else', () => {
  const scrollableParent = document.createElement('div');
  scrollableParent.getBoundingClientRect = () => new DOMRect(0, 0, 300, 200);
  const targetRect = { top: 1150, bottom: 1200, left: 0, right: 50 };

  animateScrollIntoView({ scrollableParent, targetRect, givesWay: true });
  vi.advanceTimersToNextFrame();
  vi.advanceTimersToNextFrame();
  // Left alone, the scroll would end at 1200 - 200 = 1000. Moving the parent in the middle of it
  // has to stop it where it was put.
  scrollableParent.scrollTop = 0;
  vi.runAllTimers();
  expect([scrollableParent.scrollTop, scrollableParent.className]).toEqual([0, '']);
});

it('shows all of a rectangle in a viewport that is too small for its margins', () => {
  const scrollableParent = document.createElement('div');
  scrollableParent.getBoundingClientRect = () => new DOMRect(0, 0, 390, 200);
  const targetRect = { top: 1000, bottom: 1300, left: 500, right: 770 };

  // Across, the margins need 400 of 390 pixels. The rectangle takes 270, which leaves 60 on either
  // side: 500 - 60 = 440. Downwards, 300 pixels cannot fit into 200, so the top edge wins and the
  // scroll ends at 1000.
  animateScrollIntoView({ scrollableParent, targetRect, margins: { top: 200, right: 200, bottom: 300, left: 200 } });
  vi.runAllTimers();
  expect([scrollableParent.scrollLeft, scrollableParent.scrollTop]).toEqual([440, 1000]);
});

it("waits for the element's own transition and finishes once", () => {
  const sheet = document.createElement('div');
  const child = sheet.appendChild(document.createElement('div'));
  const finish = vi.fn();
  runOnTransitionEndWithTimeout({ current: sheet }, finish);

  // A child's event bubbles up to the sheet and must not be taken for the sheet's own.
  child.dispatchEvent(new Event('transitionend', { bubbles: true }));
  expect(finish).not.toHaveBeenCalled();
  sheet.dispatchEvent(new Event('transitionend'));
  // Lets the timeout run out too, which must not finish a second time.
  vi.runAllTimers();
  expect(finish).toHaveBeenCalledOnce();
});

// Brackets, quotes, backslashes and line breaks would end or break an address written without
// quotes. An escape that is already there, such as %20, must not be escaped again.
it.each([
  ['https://example.org/a%20b.png?c=d', 'url(https://example.org/a%20b.png?c=d)'],
  ['photo (1).png', 'url(photo%20%281%29.png)'],
  [`x);'"\\\n`, 'url(x%29;%27%22%5C%0A)'],
])('writes %j as a style address', (address, expected) => {
  expect(toCssUrl(address)).toBe(expected);
});

it('keeps the drawing of an SVG and drops its scripts', () => {
  const svg = '<svg onload="go()"><script>go()</script><path d="M0 0"></path></svg>';
  expect(cleanEncodedSvgForInnerHtml(btoa(svg)).__html).toBe('<svg><path d="M0 0"></path></svg>');
});

it('names a pasted picture after its bytes and refuses broken data', async () => {
  expect((await dataUriToFile('data:image/jpeg;base64,iVBORw==', 'pasted'))?.name).toBe('pasted.png');
  expect(await dataUriToFile('data:image/png;base64,*', 'pasted')).toBeNull();
});
