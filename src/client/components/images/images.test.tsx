/*
 * Tests how pictures are loaded, replaced, retried and sized, without a network. A fake Image
 * class notes each requested address in a shared map, and a helper then fires the load or error
 * handler by hand. The remembered outcomes are not reset between tests, so no address is settled
 * in two of them.
 */
import { act, render, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { buildElementRecord } from '#common/elements/testing/elementBuilder.ts';
import { chooseImageSize } from '#common/media/imageSizeUtils.ts';
import { ElementImage } from './ElementImage.tsx';
import { IMAGE_FADE_TIMEOUT, useProgressiveImageLoader } from './useProgressiveImageLoader.ts';

const requests = new Map<string, FakeImage>();

class FakeImage {
  onload?: () => void;
  onerror?: () => void;
  /**
   * A repeated request for an address replaces the earlier one, so settling reaches the latest
   * image.
   */
  set src(source: string) {
    requests.set(source, this);
  }
}

function settle(source: string, outcome: 'onload' | 'onerror') {
  const image = requests.get(source);
  if (!image) throw new Error(`Nobody asked for ${source}`);
  act(() => {
    image[outcome]?.();
    // Lets the report after the fade run, yet stays short of the first retry, which comes after
    // two seconds.
    vi.advanceTimersByTime(IMAGE_FADE_TIMEOUT);
  });
}

beforeEach(() => void vi.useFakeTimers().stubGlobal('Image', FakeImage));
afterEach(() => void vi.useRealTimers().unstubAllGlobals());

it('keeps the shown picture until the next has loaded, and ignores the failure of an outdated one', () => {
  const { result, rerender } = renderHook((source) => useProgressiveImageLoader(source), { initialProps: 'a' });
  settle('a', 'onload');
  rerender('b');
  rerender('c');
  expect(result.current).toEqual({ visibleSource: 'a', hideImage: false, isError: false });
  settle('c', 'onload');
  // The effect for 'b' was cleaned up when 'c' took over, so this failure is recorded but neither
  // changes the state nor starts a retry.
  settle('b', 'onerror');
  expect(result.current).toEqual({ visibleSource: 'c', hideImage: false, isError: false });
});

it('asks again for a picture that failed', () => {
  const { result } = renderHook(() => useProgressiveImageLoader('away'));
  settle('away', 'onerror');
  // Otherwise the failed image would still be in the map, and settling it would pass even if no
  // second request had been made.
  requests.clear();
  act(() => void vi.runOnlyPendingTimers());
  settle('away', 'onload');
  expect(result.current.isError).toBe(false);
});

it('shows another size of a picture for as long as the wanted one cannot be had', () => {
  // The list includes the wanted address, which the hook leaves out when it goes through the
  // copies.
  const draw = () => renderHook(() => useProgressiveImageLoader('sharp', undefined, ['sharp', 'large', 'small']));
  const { result } = draw();
  settle('sharp', 'onerror');
  settle('large', 'onerror');
  settle('small', 'onload');
  const smallOne = { visibleSource: 'small', hideImage: false, isError: false };
  expect(result.current).toEqual(smallOne);
  // A second hook finds the small copy among the outcomes already known, so it shows it without
  // loading it again.
  expect(draw().result.current).toEqual(smallOne);
  act(() => void vi.runOnlyPendingTimers());
  // The second hook asked for 'sharp' too, but the first one's retry came later and took its place
  // in the map.
  settle('sharp', 'onload');
  expect(result.current).toEqual({ ...smallOne, visibleSource: 'sharp' });
});

it("gives a running upload's preview its own proportions, not those of the picture before", () => {
  const element = buildElementRecord({ content: { image: { regular: 'wide', width: 400, height: 100 } } });
  const attachment = { data: { dataUri: 'preview', width: 100, height: 200 } };
  const { container } = render(
    <ElementImage
      {...{ element, attachment }}
      imageType="ELEMENT"
      widthPx={300}
      gridSize={10}
      cropInset={0}
      cropToGrid
    />,
  );
  // 200 / 100 gives 200%, and the resulting 600 px already fit the grid of 10. The earlier picture
  // would give about a quarter of the width.
  expect(container.querySelector<HTMLElement>('.AttachmentImage')?.style.paddingBottom).toBe('200%');
});

it.each([
  ['onload', 1],
  ['onerror', 0],
] as const)("after %s gives up an upload's preview %i times", (outcome, count) => {
  const onAttachmentReplaced = vi.fn();
  const element = buildElementRecord({ content: { image: { regular: outcome } } });
  const draw = (fetched: boolean) => (
    <ElementImage
      {...{ element, onAttachmentReplaced }}
      imageType="ELEMENT"
      widthPx={300}
      attachment={{ fetched, data: { dataUri: 'preview' } }}
    />
  );
  const { rerender } = render(draw(false));
  // The handler's name doubles as the picture's address, which gives each case its own.
  settle(outcome, outcome);
  // A settled picture is not enough: the preview is given up only when the upload is marked as
  // fetched too.
  expect(onAttachmentReplaced).not.toHaveBeenCalled();
  rerender(draw(true));
  expect(onAttachmentReplaced).toHaveBeenCalledTimes(count);
});

it.each([
  [400, 0, 'regular'],
  [401, 0, 'large'],
  [100, 300, 'large'],
  [100, Infinity, 'regular'],
  [Infinity, 0, 'large'],
])('fills %d by %d with the size %s', (width, height, name) => {
  // The picture is twice as wide as it is high, so filling a height of 300 takes a width of 600,
  // more than the 400 up to which the regular size serves.
  expect(chooseImageSize(width, height, { width: 800, height: 400, regular: 'r', large: 'l' }, 'ELEMENT')).toBe(name);
});
