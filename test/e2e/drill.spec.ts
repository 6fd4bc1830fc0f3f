// Every fault strikes once. QUORVINE_DRILL_SECONDS has them go round for at least that long.
import { setTimeout as wait } from 'node:timers/promises';
import type { Page } from '@playwright/test';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { createDice } from '#common/testing/dice.ts';
import { signUp } from '#server/testing/apiClient.ts';
import { startFaultyProxy } from '../support/faultyProxy.ts';
import { seedNotes } from '../support/seedNotes.ts';
import { enter, enterOnDesktop } from './accounts.ts';
import { Author } from './author.ts';
import type { Desktop } from './desktopFixtures.ts';
import { expect } from './fixtures.ts';
import { clickAway, getEditor, getNote, readBoard } from './noteJourney.ts';
import { expectWrittenOnceInOrder, getOverlay, getReconnectingMark, RECONNECTION, test } from './offlineFixtures.ts';
import { addNote, test as sceneTest, storeToken } from './scene.ts';
import { Wanderer } from './wanderer.ts';

test.use({ serviceWorkers: 'allow' });

const DURATION = Number(process.env.QUORVINE_DRILL_SECONDS ?? 0) * 1000;
const SHARED_NOTE = 'Shared';

/** Adds numbered words to a note of its own, and pushes around a note that the other one pushes too. */
class Writer {
  page: Page;
  /** All that the editor has been seen to take. */
  text: string;
  words = 0;
  readonly #name: string;

  constructor(page: Page, name: string) {
    this.page = page;
    this.text = name;
    this.#name = name;
  }

  /** Leaves the editor open. */
  async typeWord() {
    const { page } = this;
    const note = getNote(page, this.#name);
    await clickAway(page);
    await note.click();
    await note.click();
    await expect(getEditor(page)).toBeFocused();
    await page.keyboard.press('ControlOrMeta+End');
    const word = ` ${this.words + 1}`;
    await page.keyboard.insertText(word);
    this.text += word;
    this.words++;
  }

  async workDuring(fault: Promise<unknown>) {
    let isOver = false;
    const work = async () => {
      while (!isOver) {
        await this.typeWord();
        await clickAway(this.page);
        await this.scrollBack();
        await getNote(this.page, SHARED_NOTE).click(RECONNECTION);
        await this.page.keyboard.press(this.words % 2 ? 'ArrowRight' : 'ArrowLeft');
      }
    };
    await Promise.all([work(), fault.finally(() => (isOver = true))]);
  }

  /** The caret of a long text has scrolled the board. */
  scrollBack() {
    return this.page.locator('#canvas-viewport').evaluate((viewport) => viewport.scrollTo(0, 0));
  }

  waitForConnection() {
    return expect(getReconnectingMark(this.page).or(getOverlay(this.page))).toHaveCount(0, RECONNECTION);
  }
}

test('a tab, the desktop window and the database agree, whatever goes wrong', async ({
  page,
  browser,
  service,
  startDesktop,
  database,
  line,
}) => {
  test.setTimeout(DURATION + 240_000);
  const account = await signUp(service.origin);
  await seedNotes(service.origin, account, [
    { text: 'Tab', x: 2, y: 12 },
    { text: 'Window', x: 40, y: 12 },
    { text: SHARED_NOTE, x: 25, y: 2 },
  ]);

  let desktop = await startDesktop(line.origin);
  await enterOnDesktop(desktop, account);
  await enter(page, service.origin, account);
  const inTab = new Writer(page, 'Tab');
  const inWindow = new Writer(desktop.page, 'Window');
  const writers = [inTab, inWindow];
  // The tab has to fetch the editor from the service.
  await inTab.typeWord();

  const waitForConnections = () => Promise.all(writers.map((writer) => writer.waitForConnection()));

  /** Both writers go on working from before the fault until they are connected again. */
  async function workThrough(strike: () => Promise<unknown>, mend: () => unknown) {
    const fault = wait(500)
      .then(strike)
      .then(() => wait(1000))
      .then(mend)
      .then(waitForConnections);
    await Promise.all(writers.map((writer) => writer.workDuring(fault)));
  }

  /** Restarts the desktop with one word unsent and one still in the editor. */
  async function restartDesktop(end: (ending: Desktop) => unknown) {
    line.cut();
    await inWindow.typeWord();
    await inWindow.typeWord();
    await end(desktop);
    expect(await desktop.shell.ended).toBe(0);
    line.mend();
    desktop = await startDesktop(line.origin);
    inWindow.page = desktop.page;
    await expect(getNote(desktop.page, 'Window')).toHaveText(inWindow.text, RECONNECTION);
  }

  const faults = {
    'the service is killed': () => workThrough(service.stop, service.start),
    'the line is cut within a message': () => workThrough(line.cutWithinNextMessage, line.mend),
    'an answer is lost': () => workThrough(line.loseNextAnswer, line.mend),
    'the window is closed': () => inTab.workDuring(restartDesktop(({ pressClose }) => pressClose())),
    'the shell gets a signal': () => inTab.workDuring(restartDesktop(({ shell }) => shell.child.kill('SIGTERM'))),
  };

  const start = Date.now();
  let rounds = 0;
  do {
    for (const [name, strike] of Object.entries(faults)) await test.step(name, strike);
    rounds++;
  } while (Date.now() - start < DURATION);
  const seconds = Math.round((Date.now() - start) / 1000);

  for (const writer of writers) {
    await clickAway(writer.page);
    await writer.scrollBack();
    await expectWrittenOnceInOrder(database, account.homeId, writer.text);
    await expect(writer.page.getByRole('alertdialog')).toHaveCount(0);
  }

  // A page that has never been there shows what the database holds.
  const viewport = await desktop.page.evaluate(() => ({ width: innerWidth, height: innerHeight }));
  const newcomer = await browser.newPage({ viewport });
  await page.setViewportSize(viewport);
  await enter(newcomer, service.origin, account);
  await expect(async () => {
    const stored = await readBoard(newcomer);
    expect(stored.map(({ text }) => text)).toEqual([SHARED_NOTE, inTab.text, inWindow.text]);
    for (const writer of writers) expect(await readBoard(writer.page)).toEqual(stored);
  }).toPass(RECONNECTION);
  await newcomer.close();

  const writes = database.getChildren(account.homeId).flatMap(({ _id = '' }) => database.getHistory(_id)).length;
  if (DURATION) console.table({ seconds, rounds, tabWords: inTab.words, windowWords: inWindow.words, writes });
});

/** Draws what lies on a board, in the order of the texts. */
const readElements = (page: Page) =>
  page.locator('#canvas-viewport .CanvasElement').evaluateAll((nodes) =>
    nodes
      .map((node) => {
        const { left, top, right, bottom } = node.getBoundingClientRect();
        return { text: node.textContent, left, top, right, bottom };
      })
      .sort((a, b) => (a.text < b.text ? -1 : 1)),
  );

type Box = Awaited<ReturnType<typeof readElements>>[number];

const isCovered = (box: Box, other: Box) =>
  box !== other &&
  Math.min(box.right, other.right) - Math.max(box.left, other.left) > 1 &&
  Math.min(box.bottom, other.bottom) - Math.max(box.top, other.top) > 1;

sceneTest(
  'two people share a few notes, and lose no sentence while their lines are cut',
  async ({ browser, scene }) => {
    sceneTest.setTimeout(DURATION + 240_000);
    const roll = createDice(Number(process.env.QUORVINE_DRILL_SEED ?? 1));
    const people = await Promise.all(
      ['Ada', 'Bea'].map(async (name) => {
        const account = await scene.signUp({ givenName: name, familyName: 'Oduya' });
        const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
        page.setDefaultTimeout(30_000);
        await storeToken(page, account.token);
        return { name, page, account, line: await startFaultyProxy(Number(new URL(scene.origin).port)) };
      }),
    );

    /** Two of the faults wait for a message, which may be the last of the round. */
    async function strike({ line }: (typeof people)[number]) {
      const faults = [async () => line.cut(), line.loseNextAnswer, line.cutWithinNextMessage];
      const outage = faults[roll(3)]()
        .then(() => wait(1000 + roll(3000)))
        .then(line.mend);
      await Promise.race([outage, wait(5000)]);
    }

    async function playRound(round: number) {
      const boardId = scene.seed.add('BOARD', scene.owner.homeId, { content: { title: `Round ${round}` } });
      const ids = [4, 14, 24].map((y) => addNote({ ...scene, boardId }, `Round ${round}, row ${y}.`, 4, y));
      const authors = await Promise.all(
        people.map(async ({ name, page, account, line }, index) => {
          scene.seed.grant(boardId, account.userId, PERMISSION_VALUES.FULL_ACCESS);
          await page.goto(`${line.origin}/${boardId}`);
          await expect(getNote(page, 'Round')).toHaveCount(ids.length);
          return new Author(page, { name, roll, noteCount: ids.length, filesLeft: 560 + 400 * index });
        }),
      );

      // The first upload fetches code that could not be had while a line is cut.
      await Promise.all(authors.map((author) => author.upload()));
      let isOver = false;
      const faults = (async () => {
        for (let count = 0; count < 4; count++) {
          await wait(1000 + roll(2000));
          await strike(people[roll(people.length)]);
        }
        isOver = true;
      })();
      const work = authors.map(async (author) => {
        while (!isOver) await author.act();
      });
      await Promise.all([faults, ...work]);

      for (const { page } of people) {
        await expect(getReconnectingMark(page).or(getOverlay(page))).toHaveCount(0, RECONNECTION);
        await clickAway(page);
      }
      const standing = authors.flatMap((author) => [...author.standing]);
      const takenBack = authors.flatMap((author) => [...author.takenBack]);
      const journal = authors.map((author) => author.journal.join('\n')).join('\n\n');
      await expect(async () => {
        const stored = ids.map((id) => getEditorJsonText(scene.stores.elements.get(id)?.content?.textContent));
        for (const { page } of people) {
          const elements = await readElements(page);
          const texts = elements.map(({ text }) => text);
          for (const text of stored) expect(texts.filter((each) => each.startsWith(text))).toHaveLength(1);
          const board = texts.join('\n');
          for (const words of standing)
            expect(board.split(words), `"${words}" stands once\n${journal}`).toHaveLength(2);
          for (const words of takenBack) expect(board, `"${words}" is taken back\n${journal}`).not.toContain(words);
          const covered = elements.filter((box) => elements.some((other) => isCovered(box, other)));
          expect(covered, journal).toEqual([]);
        }
      }).toPass(RECONNECTION);
      return standing.length + takenBack.length;
    }

    const start = Date.now();
    let [rounds, sentences] = [0, 0];
    do sentences += await playRound(++rounds);
    while (Date.now() - start < DURATION);
    if (DURATION) console.table({ seconds: Math.round((Date.now() - start) / 1000), rounds, sentences });
    for (const { page, line } of people) {
      await page.close();
      await line.dispose();
    }
  },
);

/** More boards, and more notes on them, than a window keeps. */
const [BOARD_COUNT, NOTES_PER_BOARD] = [20, 40];

sceneTest(
  'two people, one of them with two windows, lose no sentence on boards that their windows hardly know',
  async ({ browser, scene }) => {
    sceneTest.setTimeout(DURATION + 240_000);
    const roll = createDice(Number(process.env.QUORVINE_DRILL_SEED ?? 1));
    const [ada, bea] = await Promise.all([scene.signUp({ givenName: 'Ada' }), scene.signUp({ givenName: 'Bea' })]);
    const boardIds = Array.from({ length: BOARD_COUNT }, (_, index) => {
      const boardId = scene.seed.add('BOARD', scene.owner.homeId, { content: { title: `Board ${index}` } });
      for (const { userId } of [ada, bea]) scene.seed.grant(boardId, userId, PERMISSION_VALUES.FULL_ACCESS);
      for (let row = 0; row < NOTES_PER_BOARD; row++)
        addNote({ ...scene, boardId }, `Note ${row}`, 4 + 12 * (row % 4), 4 + 5 * Math.floor(row / 4));
      return boardId;
    });
    const line = await startFaultyProxy(Number(new URL(scene.origin).port));
    const windows = await Promise.all(
      [
        { name: 'Ada', account: ada, origin: line.origin },
        { name: 'Ada elsewhere', account: ada, origin: scene.origin },
        { name: 'Bea', account: bea, origin: scene.origin },
      ].map(async ({ name, account, origin }) => {
        const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
        page.setDefaultTimeout(30_000);
        await storeToken(page, account.token);
        await page.goto(`${origin}/${boardIds[0]}`);
        await expect(getNote(page, 'Note 0')).toBeVisible();
        return { page, wanderer: new Wanderer(page, { name, roll, boardIds }) };
      }),
    );

    const start = Date.now();
    do {
      const work = windows.map(async ({ wanderer }, index) => {
        for (let count = 0; count < 8; count++) await wanderer.act();
        if (index === 0) await wanderer.tour();
        for (let count = 0; count < 4; count++) await wanderer.act();
      });
      const fault = wait(3000)
        .then(line.cut)
        .then(() => wait(3000))
        .then(line.mend);
      await Promise.all([fault, ...work]);
    } while (Date.now() - start < DURATION);

    for (const { page } of windows)
      await expect(getReconnectingMark(page).or(getOverlay(page))).toHaveCount(0, RECONNECTION);
    const written = windows.flatMap(({ wanderer }) => [...wanderer.sentences]);
    const journal = windows.map(({ wanderer }) => wanderer.journal.join('\n')).join('\n\n');
    await expect(() => {
      const texts = scene.stores.db
        .all<{ record: string }>("SELECT record FROM elements WHERE state != 'DELETED'")
        .map(({ record }) => getEditorJsonText(JSON.parse(record).content?.textContent))
        .join('\n');
      const lost = written.filter(([sentence, { isUndoable }]) => !isUndoable && !texts.includes(sentence));
      expect(lost, journal).toEqual([]);
    }).toPass(RECONNECTION);
    if (DURATION) console.table({ seconds: Math.round((Date.now() - start) / 1000), sentences: written.length });
    await line.dispose();
  },
);
