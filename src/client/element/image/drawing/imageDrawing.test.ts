import { expect, it } from 'vitest';
import { createDrawing } from '#common/drawings/drawingContent.ts';
import { strokeThrough } from '#common/drawings/testing/strokeBuilder.ts';
import { getImageDrawingFrame } from '#common/images/imageDrawingFrame.ts';
import { cutToProportions } from './cutToProportions.ts';
import { getTurnedDrawingChanges } from './turnedDrawingChanges.ts';

it('keeps a stroke on its spot of a picture that is turned and cropped', () => {
  const image = { width: 400, height: 200 };
  const drawing = createDrawing([strokeThrough('top right', [790, 20])], { width: 800, height: 400 });

  const turned = getTurnedDrawingChanges({ content: { image, drawing } }, -90);
  expect(turned.drawing).toMatchObject({ width: 400, height: 800, paths: [{ points: [[20, 10, 0]] }] });

  const imageEditorData = { x: 0, y: 50, width: 200, height: 100, rotate: -90 };
  const edited = { content: { originalImage: image, imageEditorData, ...turned } };
  expect(getImageDrawingFrame(edited)?.crop).toEqual({ x: 0, y: 100, width: 400, height: 200 });
  expect(getTurnedDrawingChanges(edited, 0).drawing).toMatchObject({ paths: drawing?.paths });
});

it.each([
  [
    { width: 1, height: 1 },
    { x: 60, y: 20, width: 100, height: 100 },
  ],
  [
    { width: 4, height: 1 },
    { x: 10, y: 45, width: 200, height: 50 },
  ],
  [undefined, { x: 10, y: 20, width: 200, height: 100 }],
])('shows of a drawing what a frame %j leaves of its picture', (frame, expected) => {
  expect(cutToProportions({ x: 10, y: 20, width: 200, height: 100 }, frame)).toEqual(expected);
});
