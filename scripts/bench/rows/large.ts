/*
 * Measures edits inside one very large element, a document of 1,800 paragraphs or a table of 500
 * by 52 cells, on a board that holds little else. Both benches seed the element, reload the page
 * and bring it into editing before anything is timed. Work that would blur a figure, such as the
 * first save or the drawing after an edit, is waited out in between.
 */
import { range } from 'es-toolkit';
import { ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { getTableWidth } from '#common/table/tableDataUtils.ts';
import { SOCKET_EVENT_NAMES } from '#common/utils/socket/socketConstants.ts';
import { connectSocket } from '#server/testing/testSocket.ts';
import { waitForPaint } from '../../../test/e2e/dragging.ts';
import { defineBench } from '../bench.ts';
import { openBoard } from '../board.ts';
import { measureLongestTask, measureWork } from '../mainThread.ts';

type Context = Parameters<typeof openBoard>[0];

const REST_MS = 700;
/** A text is saved five seconds after the last key. */
const SAVE_MS = 6000;
const EDITS = 10;
const SENTENCE = 'The morning light reaches the north bench only in June, and the gate needs a new hinge.';
/** On a busy machine the many cells take a while. */
const FIRST_DRAWING_MS = 60_000;

/** An empty board but for one element and a note. */
async function openBoardWith({ browser, service }: Context, type: ElementType, content: Record<string, unknown>) {
  // The element is added to the service's data only after the page has opened, so the reload is
  // what brings it onto the board.
  const board = await openBoard({ browser, service }, 1);
  const { homeId } = board.account;
  const location = { parentId: homeId, section: 'CANVAS' as const, position: { x: 50, y: 4, score: 1 } };
  service.seed.add(type, homeId, { location, content });
  await board.page.reload();
  return board;
}

const longDocument = defineBench({
  rows: {
    key: { label: 'a key in a document of 1,800 paragraphs', unit: 'ms', line: 8 },
    save: { label: 'its save', unit: 'ms', line: 30 },
  },
  async measure(context) {
    const paragraphs = range(1800).map((index) => ({
      type: 'paragraph',
      content: [{ type: 'text', text: `${index}. ${SENTENCE}` }],
    }));
    const textContent = { type: 'doc', content: paragraphs };
    const board = await openBoardWith(context, 'DOCUMENT', { title: 'Long', textContent });
    const { page } = board;
    await page.locator('.Document .icon-container').dblclick();
    await page.locator('#document-modal-content p').nth(3).click();
    await page.locator('#document-modal-content [contenteditable="true"]').waitFor();
    const type = () => page.keyboard.type('x'.repeat(EDITS), { delay: 50 });
    // The document is saved once before the measuring: only from then on are edits compared with what was saved.
    await type();
    await page.waitForTimeout(SAVE_MS);

    // measureWork covers all ten keys, hence the division. These edits are also what the next line
    // finds unsaved, so the order of the two matters.
    const key = (await measureWork(board, type)) / EDITS;
    // Nothing is typed during these six seconds. The save falls due after five, so the longest
    // task in them is taken for it.
    return { key, save: await measureLongestTask(board, () => page.waitForTimeout(SAVE_MS)) };
  },
});

const largeTable = defineBench({
  rows: {
    draw: { label: 'an edit of a cell in a table of 500 by 52, until it is drawn', unit: 'ms', line: 16 },
    arrive: { label: 'the same, until others have it', unit: 'ms', line: 50 },
  },
  async measure(context) {
    const data = range(500).map((row) => range(52).map((column) => ({ value: `${row * column}` })));
    const tableContent = { data, colWidthsGU: range(52).map(() => 10) };
    const board = await openBoardWith(context, 'TABLE', { tableContent, width: getTableWidth(tableContent) });
    const { page, account } = board;
    const other = await connectSocket(context.service.origin, account, [account.homeId]);
    // Both indexes count from 0: the third row and its second cell.
    const cell = page.locator('.TableRow').nth(2).getByRole('cell').nth(1);
    await cell.waitFor({ timeout: FIRST_DRAWING_MS });
    const { x, y } = (await cell.boundingBox()) ?? { x: 0, y: 0 };
    // Once the table is selected, its controls lie over the cells.
    const press = () => page.mouse.click(x + 8, y + 8);
    await press();
    await page.locator('.GridSurface').waitFor();
    await press();
    await page.waitForTimeout(REST_MS);

    let [draw, arrive] = [0, 0];
    for (const edit of range(EDITS)) {
      // Typed outside the measured step, so that only Enter and its drawing count. The number
      // differs with each edit, so every Enter has a change to send.
      await page.keyboard.type(`${7000 + edit}`);
      // Listens before Enter is pressed, or a quick message could be missed. The time is taken as
      // the message comes in, so awaiting the promise only after the drawing adds nothing to it.
      const arrival = new Promise<number>((resolve) => {
        other.socket.on(SOCKET_EVENT_NAMES.ACTION, ({ type }) => type === ELEMENT_UPDATE && resolve(performance.now()));
      });
      // Start and arrival are both read from this process's clock, not the page's, and can be
      // subtracted.
      const start = performance.now();
      draw += await measureWork(board, async () => {
        await page.keyboard.press('Enter');
        await waitForPaint(page);
      });
      arrive += (await arrival) - start;
      // Lets the work that follows an edit end before the next one is measured.
      await page.waitForTimeout(REST_MS);
    }
    other.socket.close();
    return { draw: draw / EDITS, arrive: arrive / EDITS };
  },
});

export default [longDocument, largeTable];
