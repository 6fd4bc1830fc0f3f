// Two people, one of them with two windows, on several boards, and the service's rules in one process, by a clock of their
// own. QUORVINE_DRILL_ROUNDS has it play more rounds, from QUORVINE_DRILL_SEED on.
import { beforeAll, expect, it, vi } from 'vitest';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import type { Roll } from '#common/testing/dice.ts';
import { createFastTime, pause } from '../support/fastTime.ts';
import type { openPlainWindow, PlainWindow } from '../support/plainWindow.ts';
import { playRounds } from '../support/playRounds.ts';
import type { SteppedService } from '../support/steppedService.ts';

const ROUNDS = Number(process.env.QUORVINE_DRILL_ROUNDS ?? 15);

const WINDOWS = [
  { name: 'ada', userId: 'ada' },
  { name: 'ada elsewhere', userId: 'ada' },
  { name: 'bea', userId: 'bea' },
];

let openWindows: (typeof openPlainWindow)[];

beforeAll(async () => {
  openWindows = [];
  for (const _window of WINDOWS) {
    vi.resetModules();
    openWindows.push((await import('../support/plainWindow.ts')).openPlainWindow);
  }
});

const NOTES: ElementType[] = ['CARD', 'DOCUMENT'];

type Round = {
  roll: Roll;
  boardIds: string[];
  /** What has become of each sentence. Only an undo in the window in which it was written takes it back. */
  sentences: Map<string, { isTakenBack: boolean; isCopied: boolean }>;
  /** A copied board holds whatever stands there when the service makes the copy, so sentences may repeat. */
  allowsDuplicates: boolean;
  say(text: string): void;
};

function createPerson(name: string, window: PlainWindow, round: Round) {
  const { roll, boardIds, sentences, allowsDuplicates, say } = round;
  const pick = <Item>(items: readonly Item[]): Item | undefined => items[roll(items.length)];
  const spot = () => onCanvas(window.getBoardId(), roll(100), roll(100));
  const compose = () => {
    const sentence = `${boardIds[0]}: ${name} says ${sentences.size}.`;
    sentences.set(sentence, { isTakenBack: false, isCopied: false });
    return sentence;
  };
  const withNote = (run: (id: string) => void) => {
    const id = pick(window.list(...NOTES));
    if (id) run(id);
  };
  const noteCopy = (id: string) => {
    for (const [sentence, fate] of sentences) if (window.getTextOf(id).includes(sentence)) fate.isCopied = true;
  };

  const deeds = {
    visit: () => window.visit(pick(boardIds.filter((id) => !window.isInTrash(id))) ?? 'home'),
    write: () => withNote((id) => window.write(id, compose())),
    createNote: () => window.create('CARD', spot(), compose()),
    createBoard: () => void boardIds.push(window.create('BOARD', spot())),
    createColumn: () => window.create('COLUMN', spot()),
    intoColumn: () => {
      const columnId = pick(window.list('COLUMN'));
      if (columnId) withNote((id) => window.move(id, inList(columnId)));
    },
    intoBoard: () => {
      const boardId = pick(window.list('BOARD'));
      if (boardId) withNote((id) => window.move(id, onCanvas(boardId, roll(100), roll(100))));
    },
    async carry() {
      const id = pick(window.list(...NOTES, 'BOARD', 'COLUMN'));
      if (!id) return;
      const isCopy = window.list(...NOTES).includes(id) && roll(3) === 0;
      if (isCopy) noteCopy(id);
      window.take(isCopy ? 'copy' : 'cut', [id]);
      await deeds.visit();
      window.paste(spot());
    },
    duplicate: () => {
      const id = allowsDuplicates && pick(window.list('BOARD', 'COLUMN'));
      if (id) window.duplicate(id, spot());
    },
    convert: () => {
      const id = pick(window.list(...NOTES, 'COLUMN'));
      if (!id) return;
      // A document is titled by the first line of its text.
      noteCopy(id);
      window.convert(id);
    },
    trash: () => {
      const id = pick(window.list(...NOTES, 'BOARD', 'COLUMN'));
      if (id) window.trash(id);
    },
    undo: () => window.undo(),
    redo: () => window.redo(),
  };
  const choices = [
    ...([
      'visit',
      'visit',
      'write',
      'write',
      'write',
      'createNote',
      'createNote',
      'undo',
      'undo',
      'undo',
      'undo',
    ] as const),
    ...(Object.keys(deeds) as (keyof typeof deeds)[]),
  ];

  return async () => {
    // Somebody has thrown away the ground under the window, which then shows nothing to work on.
    if (window.isInTrash(window.getBoardId())) await window.visit(boardIds[0] ?? '');
    const deed = choices[roll(choices.length)] ?? 'visit';
    say(`${name} on ${boardIds.indexOf(window.getBoardId())}: ${deed}`);
    await deeds[deed]();
  };
}

const countIn = (text: string, sentence: string) => text.split(sentence).length - 1;

async function playRound(service: SteppedService, roll: Roll) {
  const { ids, elements } = service.stores;
  const acl = { ada: 31, bea: 31 };
  const homeId = ids.nextElementId();
  elements.save({ _id: homeId, elementType: 'BOARD', content: { title: 'Home' }, meta: {}, acl });
  const addBoard = () => {
    const _id = ids.nextElementId();
    elements.save({ _id, elementType: 'BOARD', location: onCanvas(homeId), content: {}, meta: {}, acl });
    return _id;
  };
  const boardIds = [homeId, addBoard(), addBoard(), addBoard()];

  const log: string[] = [];
  const start = Date.now();
  const say = (text: string) => void log.push(`${Date.now() - start} ${text}`);
  const round: Round = { roll, boardIds, sentences: new Map(), allowsDuplicates: roll(2) === 0, say };
  const windows = WINDOWS.map(({ name, userId }, index) =>
    openWindows[index]({
      userId,
      clientId: `${index}${homeId.slice(-5)}`,
      createClient: service.createClient,
      onUndo(before, after) {
        // Somebody's copy may keep the sentence for a while.
        for (const [sentence, fate] of round.sentences)
          fate.isTakenBack ||=
            sentence.includes(`: ${name} says`) && countIn(after, sentence) < countIn(before, sentence);
      },
    }),
  );

  const { runUntil, runThrough } = createFastTime();
  for (const window of windows) window.start();
  await runThrough(Promise.all(windows.map((window) => window.visit(homeId))));

  let isOver = false;
  const work = windows.map(async (window, index) => {
    const act = createPerson(WINDOWS[index].name, window, round);
    while (!isOver) {
      await act();
      await pause(100 + roll(800));
    }
  });
  async function disturb() {
    for (let outage = 0; outage < 3; outage++) {
      const userId = ['ada', 'bea'][roll(2)];
      await pause(2000 + roll(4000));
      service.cut(userId);
      say(`${userId} is cut off`);
      await pause(1000 + roll(5000));
      service.mend(userId);
    }
    isOver = true;
  }
  await runThrough(Promise.all([disturb(), ...work]));
  await runUntil(() => windows.every((window) => window.countUnsent() === 0));
  await runThrough(pause(5000));

  const texts = service.stores.db
    .all<{ id: string; state: string; record: string }>('SELECT id, state, record FROM elements')
    .filter(({ state }) => state !== 'DELETED')
    .map(({ record }) => getEditorJsonText(JSON.parse(record).content?.textContent) ?? '')
    .join('\n');
  const lostTexts = windows.map((window) => window.getLostText()).join('\n');
  for (const window of windows) window.close();
  return { texts, lostTexts, ...round, log: log.join('\n') };
}

it(
  'loses no sentence that was not taken back, whatever two people do on boards that they hardly know',
  {
    timeout: 30_000 + ROUNDS * 8000,
  },
  () =>
    playRounds(ROUNDS, async ({ service, roll, seed }) => {
      const { texts, lostTexts, sentences, allowsDuplicates, log } = await playRound(service, roll);
      for (const [sentence, { isTakenBack, isCopied }] of sentences) {
        const count = countIn(texts, sentence);
        const message = `"${sentence}" stands ${count} times, seed ${seed}\n${log}`;
        if (!isTakenBack && !lostTexts.includes(sentence)) expect.soft(count, message).toBeGreaterThan(0);
        if (!isCopied && !allowsDuplicates) expect.soft(count, message).toBeLessThan(2);
      }
    }),
);
