// Three people work together, and Eve, who has one role or another and loses it, asks for everything and sends everything.
// QUORVINE_DRILL_ROUNDS has it play more rounds, from QUORVINE_DRILL_SEED on.
import { difference } from 'es-toolkit';
import { afterAll, expect, it, vi } from 'vitest';
import { startTestService } from '#server/testing/testService.ts';
import { createDamageCheck } from '../support/outsiders/damage.ts';
import { createHearingCheck } from '../support/outsiders/hearing.ts';
import { createInsiders } from '../support/outsiders/insiders.ts';
import { createOutsider } from '../support/outsiders/outsider.ts';
import { findWords } from '../support/outsiders/pieces.ts';
import { createScene, type Scene } from '../support/outsiders/scene.ts';
import { playSeeds } from '../support/playRounds.ts';

/**
 * The time limit of the test grows with this number: 5 rounds allow 60,000 + 5 × 20,000 = 160,000
 * ms.
 */
const ROUNDS = Number(process.env.QUORVINE_DRILL_ROUNDS ?? 5);
const STEPS = 120;
/** The step at which Eve loses what she has. */
const LOSS = 80;

/**
 * Plays one round and returns its faults together with the log that leads up to them. In a step
 * somebody acts, the scene settles, and what Eve hears is compared with what the book let her
 * read. All helpers share the one scene, and the checks report through the same fault function.
 */
async function playRound(scene: Scene) {
  const { roll, book, links, eve, evesAccount, guest, insiders, settle, getPieces, pick } = scene;
  const log: string[] = [];
  const faults: string[] = [];
  const say = (text: string) => void log.push(shorten(text));
  const names = new Map<string, string>(scene.people.map(({ userId, name }) => [userId, name]));
  /** Ids differ from time to time, though the round is the same. */
  const shorten = (text: string) =>
    text.replace(/\b(?:1[\dA-Za-z]{13}|[\da-f]{24})\b/g, (id) => {
      // The size is read before the id is added, so no two ids share a number: with four people
      // named, the first unknown id becomes #4 and the next one #5.
      const name = names.get(id) ?? `#${names.size}`;
      names.set(id, name);
      return name;
    });
  // A fault goes into the list that fails the test and also into the log, where it stands right
  // after the step that brought it about.
  const fault = (text: string) => {
    faults.push(shorten(text));
    say(`FAULT: ${text}`);
  };
  const work = createInsiders(scene, fault);
  const outsider = await createOutsider(scene);
  const { meetPeople, checkAnswer } = createHearingCheck(scene, fault);
  const checkDamage = createDamageCheck(scene, fault);

  async function letInsiderAct() {
    const person = pick(insiders) ?? insiders[0];
    // The act may give Eve something or take it away, and she may hear of it from either side of
    // the change. So the words readable before and those readable afterwards are both allowed.
    const before = book.listReadable(evesAccount);
    say(`${person.name} ${await work.act(person)}`);
    await settle(person);
    meetPeople(true);
    checkAnswer(await outsider.listen(), [...before, ...book.listReadable(evesAccount)]);
  }

  // Lets Eve act, either with her account or as a guest, and checks the direct answer, what she
  // hears besides, and what has changed. A guest only sends requests: isGuest makes isRequest
  // true, so outsider.act is reached with the account alone.
  async function letEveAct() {
    const before = getPieces();
    const isGuest = roll(8) === 0;
    const isRequest = isGuest || roll(3) === 0;
    const holder = isGuest ? guest : evesAccount;
    // Her rights are read before she acts, because the act itself may change them. The direct
    // answer is judged by the rights of whoever asked, but what she hears besides by those of the
    // account, even when the request was a guest's.
    const readable = book.listReadable(holder);
    const readableByAccount = book.listReadable(evesAccount);
    const listIds = (isWanted: (id: string) => boolean) => new Set([...before.keys()].filter(isWanted));
    const movable = listIds((id) => book.mayMove(evesAccount, id));
    const writable = listIds((id) => book.mayWrite(evesAccount, id));
    const managed = listIds((id) => book.isEditorByName(evesAccount.userId, id));
    const done = isRequest ? await outsider.ask(isGuest) : await outsider.act();
    say(`Eve${isGuest ? ' as a guest' : ''} is answered ${done.status} for ${done.said}`);
    if (done.status === 500) fault('The service fails');
    const after = await settle(eve);
    meetPeople(false);
    checkAnswer(done.answer, readable, done.sent);
    checkAnswer(await outsider.listen(), readableByAccount, done.sent);
    checkDamage(before, after, { movable, writable, managed }, done.sent);
    // A board whose link she decides about she may open to everybody, with those in it that she has left.
    const opened = [...links.values()].flatMap(({ aclId, boardId }) => (managed.has(boardId) ? aclId : []));
    const known = [
      ...readableByAccount,
      ...book.listReadable({ links: opened }),
      ...book.listReturned(),
      ...findWords(done.sent),
    ];
    // Only words that are newly readable and have no known source are faults. If she could read A
    // and B, sends C and can then read A, B, C and D, only D is reported.
    for (const word of difference(book.listReadable(evesAccount), known)) fault(`Eve has got at "${word}"`);
  }

  say(await work.begin());
  await settle();
  meetPeople(true);
  for (let step = 0; step < STEPS; step++) {
    // Steps 0 to 79 are played before the loss and 80 to 119 after it, which leaves 40 steps
    // without her former role.
    if (step === LOSS) {
      say(await work.shutOut());
      await settle();
      // What she has heard up to now is taken out and dropped. Left waiting, it would be measured
      // in the next step against the rights she has after the loss.
      await outsider.listen();
    }
    if (roll(5) < 2) await letInsiderAct();
    else await letEveAct();
    // Stopping here makes the log end with the step that failed.
    if (faults.length > 0) break;
  }
  outsider.close();
  return { faults, log: log.join('\n') };
}

const service = await startTestService();
afterAll(service.close);

it('tells and leaves an outsider nothing but what her role gives her at the time', {
  timeout: 60_000 + ROUNDS * 20_000,
}, async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  // All seeds share one service, but each gets a scene of its own.
  await playSeeds(ROUNDS, async (seed) => {
    const scene = await createScene(service, seed);
    const { faults, log } = await playRound(scene);
    scene.close();
    // The log is the message of the assertion, so a failure prints the whole course of the round.
    expect(faults, log).toEqual([]);
  });
});
