import { difference } from 'es-toolkit';
import { ROLES } from './accessBook.ts';
import { findWords } from './pieces.ts';
import type { Scene } from './scene.ts';

function quote(answer: string, part: string) {
  const at = answer.indexOf(part);
  return `…${answer.slice(Math.max(0, at - 300), at + 300)}…`;
}

/** Whether Eve is told what is none of her business. */
export function createHearingCheck(
  { people, book, links, linksOfEve, eve, evesAccount }: Scene,
  fault: (text: string) => void,
) {
  const onceReadable = new Set<string>();
  /** People whose addresses she may have heard, and those of whom she may have heard that they have a board. */
  const acquaintances = new Set<string>();
  const onceListed = new Set<string>();
  /** Where others put a board onto hers, she sees its people. She makes no acquaintances by taking one there. */
  function meetPeople(isByOthers: boolean) {
    for (const { userId } of people) {
      const isAcquainted = book.isAcquainted(eve.userId, userId);
      if (isAcquainted) acquaintances.add(userId);
      if (isAcquainted || book.isListedFor(eve.userId, userId, isByOthers)) onceListed.add(userId);
    }
  }

  /** Eve may have written herself what she sends. */
  function checkAnswer(answer: string, readable: string[], sent = '') {
    for (const word of readable) onceReadable.add(word);
    // Whoever knows an id may ask for the name, since published boards name their writers. Not for who else has a board.
    const lists = (answer.match(/"(acl":{.*?}|editors":\[.*?\])/g) ?? []).join();
    // Whoever is removed from a board is told which one it was.
    const farewells = findWords((answer.match(/"type":"UNSHARE".*?"elementTitle":".*?"/g) ?? []).join());
    const named = farewells.filter((word) => onceReadable.has(word));
    for (const word of difference(findWords(answer), [...readable, ...named, ...findWords(sent)])) {
      fault(`Eve is told "${word}": ${quote(answer, word)}`);
    }
    for (const { userId, name, email } of people) {
      if (answer.includes(email) && !acquaintances.has(userId))
        fault(`Eve is told the address of ${name}: ${quote(answer, email)}`);
      if (lists.includes(userId) && !onceListed.has(userId))
        fault(`Eve is told that ${name} has a board: ${quote(answer, userId)}`);
    }
    for (const { id, boardId } of links.values()) {
      if (linksOfEve.has(id) || !answer.includes(id)) continue;
      if (book.getRole(evesAccount, boardId) !== ROLES.editor) fault(`Eve is told the link to ${boardId}`);
      linksOfEve.add(id);
    }
  }

  return { meetPeople, checkAnswer };
}
