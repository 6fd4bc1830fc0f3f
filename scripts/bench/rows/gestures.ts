/*
 * Measures what single gestures cost on boards of 1,000 and 5,000 notes: scrolling, zooming,
 * dragging one or fifty notes, and typing. The gestures run one after another on the same open
 * board, so each has to leave it fit for the next: a drag is undone before its figure is returned,
 * and zooming and typing come after the drags. Scripts are counted at the very end, so that
 * whatever the gestures made the page load is included.
 */
import { expect } from '@playwright/test';
import { median, sortBy } from 'es-toolkit';
import { drop, startDrag, waitForPaint } from '../../../test/e2e/dragging.ts';
import type { SampleNote } from '../../lib/sampleNotes.ts';
import { defineBench } from '../bench.ts';
import { type BenchBoard, getViewport, openBoard, revealNote, WINDOW_SIZE } from '../board.ts';
import { measureFrames } from '../mainThread.ts';
import { measureScripts } from '../scripts.ts';

const SCROLL_STEP = { x: 20, y: 15 };
const ZOOM_STEP = 4;
const DRAG_STEP = { x: 4, y: 3 };
const TYPED_TEXT = ' and the gate needs a new hinge';
const KEY_INTERVAL = 50;

/** The notes that make the smallest square in the board's top left corner. */
function getCornerNotes({ notes }: BenchBoard, count: number) {
  // Sorting by the larger of column and row grows a square out of the corner. Counted from 0 on a
  // full grid, the values up to 6 give 7 by 7 = 49 notes, so fifty take one more from the next
  // ring.
  const [first, ...others] = sortBy(notes, [({ column, row }) => Math.max(column, row)]).slice(0, count);
  if (!first) throw new Error('The board has no notes.');
  // Spelled out as a tuple, so that callers may use the first note without a check.
  return [first, ...others] as const;
}

async function pointAtMiddle(board: BenchBoard) {
  // Wheel events go to whatever lies under the pointer, so it has to be over the board before any
  // turn of the wheel.
  await revealNote(board.page, getCornerNotes(board, 1)[0]);
  await board.page.mouse.move(WINDOW_SIZE.width / 2, WINDOW_SIZE.height / 2);
}

async function measureScroll(board: BenchBoard) {
  const { page } = board;
  await pointAtMiddle(board);
  const time = await measureFrames(board, () => page.mouse.wheel(SCROLL_STEP.x, SCROLL_STEP.y));
  expect(await getViewport(page).evaluate(({ scrollTop }) => scrollTop), 'the board scrolls').toBeGreaterThan(0);
  return time;
}

async function measureZoom(board: BenchBoard) {
  const { page } = board;
  const getScale = () =>
    page.locator('.canvas-document').evaluate((node: HTMLElement) => {
      // The bounding box is measured after transforms and offsetWidth before them: 1000 px laid
      // out and drawn 800 px wide give 80. Rounding to whole percents hides fractions of a pixel.
      return Math.round((100 * node.getBoundingClientRect().width) / node.offsetWidth);
    });

  await pointAtMiddle(board);
  const scaleBefore = await getScale();
  await page.keyboard.down('Control');
  const time = await measureFrames(board, () => page.mouse.wheel(0, ZOOM_STEP));
  await page.keyboard.up('Control');
  // A wheel that did not change the scale gives no figure instead of a misleadingly low one; the
  // table leaves undefined out.
  return (await getScale()) === scaleBefore ? undefined : time;
}

async function select({ page }: BenchBoard, notes: readonly SampleNote[]) {
  // The key stays down over all the clicks, so that each adds to the selection. Places are asked
  // for one by one, because revealing a note can move those before it.
  await page.keyboard.down('ControlOrMeta');
  for (const note of notes) {
    const { x, y } = await revealNote(page, note);
    await page.mouse.click(x, y);
  }
  await page.keyboard.up('ControlOrMeta');
}

async function measureDrag(board: BenchBoard, count: number) {
  const { page } = board;
  const notes = getCornerNotes(board, count);
  await select(board, notes);

  const from = await revealNote(page, notes[0]);
  await startDrag(page, from);
  await page.mouse.move(from.x, from.y, { steps: 2 });
  await page.locator('.WorkspaceDragLayer').waitFor({ state: 'attached' });
  await waitForPaint(page);
  // Each place is reckoned from the start, not from the last one: frame 10 is 40 px to the right
  // and 30 px down.
  const time = await measureFrames(board, (frame) =>
    page.mouse.move(from.x + frame * DRAG_STEP.x, from.y + frame * DRAG_STEP.y),
  );

  await drop(page);
  // Proves that the whole selection moved, and must come before the undo, which brings the count
  // back to 0.
  await expect.poll(board.countMovedNotes, 'all the notes were dragged').toBe(count);
  await page.keyboard.press('ControlOrMeta+z');
  await expect.poll(board.countMovedNotes).toBe(0);
  await page.keyboard.press('Escape');
  return time;
}

/** Runs in the page. A message that is sent in a frame arrives after that frame's paint. */
function recordKeyDelays() {
  const delays: number[] = [];
  const handleKeyDown = ({ timeStamp }: KeyboardEvent) =>
    requestAnimationFrame(() => {
      const { port1, port2 } = new MessageChannel();
      port1.onmessage = () => delays.push(performance.now() - timeStamp);
      port2.postMessage(null);
    });
  // Listening in the capture phase gets the key before handlers further down can stop it.
  addEventListener('keydown', handleKeyDown, true);
  return delays;
}

async function measureTyping(board: BenchBoard) {
  const { page } = board;
  const [note] = getCornerNotes(board, 1);
  const { x, y } = await revealNote(page, note);
  await page.mouse.click(x, y);
  await page.keyboard.press('Enter');
  await expect(page.locator('[contenteditable="true"]')).toBeFocused();

  // The handle points to the array inside the page, which goes on filling; jsonValue copies it out
  // later. Enter was pressed before this, so it is not among the delays.
  const delays = await page.evaluateHandle(recordKeyDelays);
  await page.keyboard.type(TYPED_TEXT, { delay: KEY_INTERVAL });
  await expect(page.locator(`#el-${note.id}`)).toContainText(TYPED_TEXT);
  return median(await delays.jsonValue());
}

const createGesturesBench = (size: number) =>
  defineBench({
    rows: {
      scroll: { label: 'script and layout work for one frame, scrolling', unit: 'ms', line: 4 },
      zoom: { label: 'the same, zooming', unit: 'ms', line: 5 },
      drag: { label: 'the same, dragging one note', unit: 'ms', line: 4 },
      drag50: { label: 'the same, dragging fifty', unit: 'ms', line: 5.5 },
      type: { label: 'key to screen, typing into a note', unit: 'ms', line: 14 },
      scripts: { label: 'JavaScript loaded after writing, dragging and selecting, gzip', unit: 'kB', line: 400 },
    },

    async measure(context) {
      const board = await openBoard(context, size);
      // What changes the board comes last.
      return {
        scroll: await measureScroll(board),
        drag: await measureDrag(board, 1),
        drag50: await measureDrag(board, 50),
        zoom: await measureZoom(board),
        type: await measureTyping(board),
        scripts: await measureScripts(board),
      };
    },
  });

export default [createGesturesBench(1000), createGesturesBench(5000)];
