// Three people work together, and Eve, who has one role or another and loses it, asks for everything and sends everything.
// QUORVINE_DRILL_ROUNDS has it play more rounds, from QUORVINE_DRILL_SEED on.
import { difference, isEqual } from 'es-toolkit';
import { afterAll, expect, it, vi } from 'vitest';
import { startTestService } from '#server/testing/testService.ts';
import { ROLES } from '../support/outsiders/accessBook.ts';
import { createInsiders } from '../support/outsiders/insiders.ts';
import { createOutsider } from '../support/outsiders/outsider.ts';
import { findWords, type Piece, type Pieces } from '../support/outsiders/pieces.ts';
import { createScene, type Scene } from '../support/outsiders/scene.ts';
import { playSeeds } from '../support/playRounds.ts';

const ROUNDS = Number(process.env.QUORVINE_DRILL_ROUNDS ?? 5);
const STEPS = 120;
/** The step at which Eve loses what she has. */
const LOSS = 80;

/** To lie on a board or in a list makes no difference: a board can become a list. A comment goes where its thread goes. */
function getPlace(pieces: Pieces, { type, parentId = '', section = '' }: Piece): unknown[] {
  const thread = type === 'COMMENT' && pieces.get(parentId);
  return [parentId, ['TRASH', 'DELETED'].includes(section) && section, ...(thread ? getPlace(pieces, thread) : [])];
}

async function playRound(scene: Scene) {
  const { roll, book, links, linksOfEve, eve, evesAccount, guest, insiders, settle, getPieces, pick } = scene;
  const log: string[] = [];
  const faults: string[] = [];
  const say = (text: string) => void log.push(shorten(text));
  const names = new Map<string, string>(scene.people.map(({ userId, name }) => [userId, name]));
  /** Ids differ from time to time, though the round is the same. */
  const shorten = (text: string) =>
    text.replace(/\b(?:1[\dA-Za-z]{13}|[\da-f]{24})\b/g, (id) => {
      const name = names.get(id) ?? `#${names.size}`;
      names.set(id, name);
      return name;
    });
  const fault = (text: string) => {
    faults.push(shorten(text));
    say(`FAULT: ${text}`);
  };
  const work = createInsiders(scene, fault);
  const outsider = await createOutsider(scene);

  const onceReadable = new Set<string>();
  /** Eve may have written herself what she sends. */
  function checkAnswer(answer: string, readable: string[], sent = '') {
    for (const word of readable) onceReadable.add(word);
    // Whoever is removed from a board is told which one it was.
    const farewells = findWords((answer.match(/"type":"UNSHARE".*?"elementTitle":".*?"/g) ?? []).join());
    const named = farewells.filter((word) => onceReadable.has(word));
    for (const word of difference(findWords(answer), [...readable, ...named, ...findWords(sent)])) {
      const at = answer.indexOf(word);
      fault(`Eve is told "${word}": …${answer.slice(Math.max(0, at - 300), at + 300)}…`);
    }
    for (const { id, boardId } of links.values()) {
      if (linksOfEve.has(id) || !answer.includes(id)) continue;
      if (book.getRole(evesAccount, boardId) !== ROLES.editor) fault(`Eve is told the link to ${boardId}`);
      linksOfEve.add(id);
    }
  }

  /** A board that is closed to Eve goes to its owner's home when she deletes what it lies in. */
  const isBroughtHome = ({ id, type, section, parentId }: Piece) =>
    type === 'BOARD' &&
    section === 'INBOX' &&
    scene.people.some(({ userId, homeId }) => userId === book.getOwner(id) && homeId === parentId);

  function checkPieces(before: Pieces, after: Pieces, movable: ReadonlySet<string>, writable: ReadonlySet<string>) {
    for (const [id, piece] of before) {
      const now = after.get(id);
      if (movable.has(id) || piece.words.length === 0) continue;
      const isInPlace = now && (isBroughtHome(now) || isEqual(getPlace(before, piece), getPlace(after, now)));
      if (!isInPlace) fault(`Eve has moved ${id}`);
      else if (!writable.has(id) && difference(piece.words, now.words).length > 0) fault(`Eve has written in ${id}`);
    }
  }

  function checkPeople(before: Pieces, after: Pieces, managed: ReadonlySet<string>) {
    for (const [id, { acl, type }] of before) {
      const now = after.get(id);
      if (type !== 'BOARD' || now?.type !== 'BOARD' || isEqual(acl, now.acl)) continue;
      const hasLeft = isEqual({ ...acl, [eve.userId]: 0 }, { ...now.acl, [eve.userId]: 0 }) && now.acl[eve.userId] <= 0;
      if (!managed.has(id) && !hasLeft) fault(`Eve has changed who may open ${id}`);
      book.adopt(id);
    }
    const getPassword = (id: string) => scene.service.stores.permissions.getActive(id)?.passwordHash;
    for (const link of links.values()) if (managed.has(link.boardId)) link.isLocked = !!getPassword(link.id);
  }

  async function letInsiderAct() {
    const person = pick(insiders) ?? insiders[0];
    const before = book.listReadable(evesAccount);
    say(`${person.name} ${await work.act(person)}`);
    await settle(person);
    checkAnswer(await outsider.listen(), [...before, ...book.listReadable(evesAccount)]);
  }

  async function letEveAct() {
    const before = getPieces();
    const isGuest = roll(8) === 0;
    const isRequest = isGuest || roll(3) === 0;
    const holder = isGuest ? guest : evesAccount;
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
    checkAnswer(done.answer, readable, done.sent);
    checkAnswer(await outsider.listen(), readableByAccount, done.sent);
    checkPieces(before, after, movable, writable);
    checkPeople(before, after, managed);
    // A board whose link she decides about she may open to everybody, with those in it that she has left.
    const opened = [...links.values()].flatMap(({ aclId, boardId }) => (managed.has(boardId) ? aclId : []));
    const known = [...readableByAccount, ...book.listReadable({ links: opened }), ...findWords(done.sent)];
    for (const word of difference(book.listReadable(evesAccount), known)) fault(`Eve has got at "${word}"`);
  }

  say(await work.begin());
  await settle();
  for (let step = 0; step < STEPS; step++) {
    if (step === LOSS) {
      say(await work.shutOut());
      await settle();
      await outsider.listen();
    }
    if (roll(5) < 2) await letInsiderAct();
    else await letEveAct();
    if (faults.length > 0) break;
  }
  outsider.close();
  return { faults, log: log.join('\n') };
}

const service = await startTestService();
afterAll(service.close);

it('tells and leaves an outsider nothing but what her role gives her at the time', {
  timeout: 30_000 + ROUNDS * 5000,
}, async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  await playSeeds(ROUNDS, async (seed) => {
    const scene = await createScene(service, seed);
    const { faults, log } = await playRound(scene);
    scene.close();
    expect(faults, log).toEqual([]);
  });
});
