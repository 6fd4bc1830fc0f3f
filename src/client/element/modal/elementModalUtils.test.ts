import { expect, it } from 'vitest';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { getElementModalSize, getProjectedCaptionHeight } from './elementModalUtils.ts';

it.each([
  ['none', '', 10, 0],
  ['a full line and an empty one', `${'x'.repeat(70)}\n`, 8, 47],
  ['one character more', 'x'.repeat(71), 9, 71],
  ['rich text', convertSimpleStringToTiptapContent('x'.repeat(150)), 10, 99],
])('projects the height of a caption: %s', (_name, caption, gridSize, expected) => {
  expect(getProjectedCaptionHeight(caption, gridSize)).toBe(expected);
});

it.each([
  [{}, [1000, 500, 500]],
  [{ idealHeight: 540 }, [1080, 540, 540]],
  [{ idealHeight: 560 }, [1000, 500, 500]],
  [{ imageHeight: 1000, caption: 'Gate' }, [661, 661, 720]],
  [{ windowWidth: 300, windowHeight: 300 }, [350, 500, 500]],
])('fits a picture of 1000 by 500 into a window of 1600 by 1000, with %j', (changes, expected) => {
  const size = getElementModalSize({
    windowWidth: 1600,
    windowHeight: 1000,
    imageWidth: 1000,
    imageHeight: 500,
    ...changes,
  });
  expect([size.modalWidth, size.modalHeight, size.idealModalHeight]).toEqual(expected);
});
