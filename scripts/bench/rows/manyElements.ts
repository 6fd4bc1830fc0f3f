/*
 * Measures boards where the number of elements is the burden: notes joined by lines, actions on
 * hundreds or thousands of notes at once, edits arriving from another window, and a long zoom.
 * Three kinds of figure are used. Continuous gestures are given per frame, single actions by the
 * longest task they cause, and arriving edits by the growth of main-thread time divided by their
 * number. Selecting, copying and loading are done, and given time to settle, before a measurement
 * starts.
 */
import { expect, type WebSocketRoute } from '@playwright/test';
import { sum } from 'es-toolkit';
import { drop, startDrag, waitForPaint } from '../../../test/e2e/dragging.ts';
import { defineBench } from '../bench.ts';
import { type BenchBoard, openBoard, revealNote, WINDOW_SIZE } from '../board.ts';
import { getMainThreadTime, measureFrames } from '../mainThread.ts';

type Context = Parameters<typeof openBoard>[0];

const MIDDLE = { x: WINDOW_SIZE.width / 2, y: WINDOW_SIZE.height / 2 };
/** Enough for what follows a step a moment later. */
const REST_MS = 700;

/** Answers the function that tells how long the page has been busy at a stretch since, in milliseconds. */
async function watchTasks({ page }: BenchBoard) {
  // Call this just before the step: tasks that ended earlier are not reported. Browsers report a
  // task as long only from 50 ms on, so a figure is either 0 or at least about 50.
  const tasks = await page.evaluateHandle(() => {
    const durations: number[] = [];
    new PerformanceObserver((list) => durations.push(...list.getEntries().map(({ duration }) => duration))).observe({
      type: 'longtask',
    });
    return durations;
  });
  // The 0 stands in for an empty list, for which Math.max would answer -Infinity.
  return async () => Math.max(0, ...(await tasks.jsonValue()));
}

async function press({ page }: BenchBoard, keys: string) {
  await page.keyboard.press(keys);
  await page.waitForTimeout(REST_MS);
}

async function openBoardWithLines({ browser, service }: Context) {
  const board = await openBoard({ browser, service }, 1000);
  const { notes } = board;
  const { homeId: parentId } = board.account;
  // One transaction for all 950 lines spares the database a commit for each.
  service.stores.db.transaction(() => {
    // Line i runs from note i to note i + 1, so 950 lines form a chain through 951 notes, and the
    // index stays within the 1,000.
    for (const [index, { id, x, y }] of notes.slice(0, 950).entries())
      service.seed.add('LINE', parentId, {
        location: { parentId, section: 'CANVAS', position: { x, y, score: 0 } },
        content: { start: { elementId: id }, end: { elementId: notes[index + 1].id } },
      });
  });
  await board.page.reload();
  await board.page.locator('.Line').first().waitFor({ state: 'attached' });
  await board.page.waitForTimeout(2 * REST_MS);
  return board;
}

const lines = defineBench({
  rows: {
    scroll: { label: '1,000 notes with 950 lines, one frame: scrolling', unit: 'ms', line: 5 },
    drag: { label: 'the same notes and lines, dragging one note', unit: 'ms', line: 5 },
  },
  async measure(context) {
    const board = await openBoardWithLines(context);
    const { page, notes } = board;
    await page.mouse.move(MIDDLE.x, MIDDLE.y);
    const scroll = await measureFrames(board, () => page.mouse.wheel(20, 15));

    const from = await revealNote(page, notes[34]);
    await startDrag(page, from);
    await page.mouse.move(from.x, from.y, { steps: 2 });
    await waitForPaint(page);
    const drag = await measureFrames(board, (frame) => page.mouse.move(from.x + frame * 4, from.y + frame * 3));
    await drop(page);
    return { scroll, drag };
  },
});

const many = defineBench({
  rows: {
    connect: { label: '"Connect" on 300 notes', unit: 'ms', line: 50 },
    undo: { label: 'undo of a move of 1,000 notes', unit: 'ms', line: 100 },
    paste: { label: 'pasting 2,000 notes', unit: 's', line: 1 },
    pasteHold: { label: 'the same, longest time without an answer', unit: 'ms', line: 100 },
  },
  async measure({ browser, service }) {
    const few = await openBoard({ browser, service }, 300);
    await press(few, 'ControlOrMeta+a');
    // Starts after everything is selected, so that the selecting is not counted.
    const getConnectTime = await watchTasks(few);
    await few.page.locator('.ConnectTool').click();
    await few.page.waitForTimeout(REST_MS);
    const connect = await getConnectTime();
    await few.page.close();

    const thousand = await openBoard({ browser, service }, 1000);
    await press(thousand, 'ControlOrMeta+a');
    await press(thousand, 'ArrowRight');
    // All the notes must have moved before the undo is watched; otherwise the end of the move
    // would be taken for part of it.
    await expect.poll(thousand.countMovedNotes, { timeout: 20_000 }).toBe(1000);
    const getUndoTime = await watchTasks(thousand);
    await press(thousand, 'ControlOrMeta+z');
    await expect.poll(thousand.countMovedNotes, { timeout: 20_000 }).toBe(0);
    const undo = await getUndoTime();
    await thousand.page.close();

    const board = await openBoard({ browser, service }, 2000);
    await press(board, 'ControlOrMeta+a');
    await press(board, 'ControlOrMeta+c');
    const getPasteHold = await watchTasks(board);
    const start = performance.now();
    // Pressed directly, because press() would add its rest of 700 ms to the time.
    await board.page.keyboard.press('ControlOrMeta+v');
    // Done when the service's store holds the 2,000 notes and their 2,000 copies. Asking every 20
    // ms keeps the error of the time small against the line of one second.
    await expect
      .poll(() => service.stores.elements.getChildren(board.account.homeId).length, {
        intervals: [20],
        timeout: 20_000,
      })
      .toBeGreaterThanOrEqual(4000);
    const paste = (performance.now() - start) / 1000;
    // The page may still be drawing once the service has everything, and that belongs to the
    // longest hold.
    await board.page.waitForTimeout(REST_MS);
    return { connect, undo, paste, pasteHold: await getPasteHold() };
  },
});

/** Keeps back what the page sends, so that its edits stay unanswered while those of others arrive. */
async function holdBackEdits({ page }: BenchBoard) {
  let isHeld = false;
  // Only sockets opened after this call are routed, hence the reload below. With a handler for the
  // page's messages, these go on only if sent by hand, while the service's messages still pass by
  // themselves.
  await page.routeWebSocket(/socket\.io/, (route: WebSocketRoute) => {
    const service = route.connectToServer();
    route.onMessage((message) => {
      if (!isHeld) service.send(message);
    });
  });
  await page.reload();
  await page.locator('.Card').first().waitFor();
  await page.waitForTimeout(2 * REST_MS);
  // From this call on messages are dropped, not queued, and there is no way back; the board is of
  // no use for other measurements afterwards.
  return () => {
    isHeld = true;
  };
}

const createCrossingBench = (size: number) =>
  defineBench({
    rows: {
      edit: {
        label: `an edit that arrives while own edits are unanswered, ${size.toLocaleString('en')} notes`,
        unit: 'ms',
        line: 4,
      },
    },
    async measure({ browser, service }) {
      const board = await openBoard({ browser, service }, size);
      const hold = await holdBackEdits(board);
      const [own, other] = board.notes;
      // The second window takes over the cookies and local storage of the first, so it is signed
      // in without a step of its own.
      const colleague = await browser.newContext({ storageState: await board.page.context().storageState() });
      const elsewhere = await colleague.newPage();
      await elsewhere.goto(board.page.url());
      const { x, y } = await revealNote(elsewhere, other);
      await elsewhere.mouse.click(x, y);

      const place = await revealNote(board.page, own);
      await board.page.mouse.click(place.x, place.y);
      // Held only now, after loading and selecting, so that the single own edit below is what
      // stays unanswered.
      hold();
      await press(board, 'ArrowDown');
      const edits = 10;
      // Read after the rest in press(), so the work of the own edit is not shared out among the
      // ten that arrive.
      const before = await getMainThreadTime(board);
      for (let edit = 0; edit < edits; edit++) {
        await elsewhere.keyboard.press('ArrowDown');
        await elsewhere.waitForTimeout(100);
      }
      return { edit: ((await getMainThreadTime(board)) - before) / edits };
    },
  });

const zooming = defineBench({
  rows: {
    fps: { label: 'frames while zooming from 100 % to 10 % and back', unit: 'fps', line: 59, isMinimum: true },
    slow: { label: 'the same, 95th of 100 frames', unit: 'ms', line: 20 },
    step: { label: 'the same, longest step of the page', unit: 'ms', line: 25 },
  },
  async measure(context) {
    const board = await openBoard(context, 1000);
    const { page } = board;
    await page.mouse.move(MIDDLE.x, MIDDLE.y);
    await page.keyboard.down('Control');
    const frames = await page.evaluateHandle(() => {
      const lengths: number[] = [];
      let last = performance.now();
      const follow = (time: number) => {
        lengths.push(time - last);
        last = time;
        requestAnimationFrame(follow);
      };
      requestAnimationFrame(follow);
      return lengths;
    });
    for (const delta of [8, -8]) for (let turn = 0; turn < 60; turn++) await page.mouse.wheel(0, delta);
    // The first length is dropped: it runs from the call to the first frame, not from frame to
    // frame. The order must be numeric for the two figures taken by position; 120 frames in 2,000
    // ms give 60 fps, and the slow one is number 114 counted from 0.
    const lengths = (await frames.jsonValue()).slice(1).sort((a, b) => a - b);
    await page.keyboard.up('Control');
    return {
      fps: (1000 * lengths.length) / sum(lengths),
      slow: lengths[Math.floor(lengths.length * 0.95)],
      step: lengths.at(-1),
    };
  },
});

export default [lines, many, createCrossingBench(1000), createCrossingBench(5000), zooming];
