// Texts of so few words that phrases repeat all the time, written in windows that know where their characters come from.
// QUORVINE_RANDOM_TEXTS has that many of them merged.
import { expect, it } from 'vitest';
import { createDice, type Roll } from '../../testing/dice.ts';
import type { JsonContent } from '../jsonContent.ts';
import { getEditorJsonText } from '../richContentQueries.ts';
import { mergeTexts } from './mergeTexts.ts';
import { getNamedRuns } from './nameReplacements.ts';
import { toTracedText } from './testing/tracedText.ts';
import { toLines } from './textLines.ts';

/**
 * Rounds of the first test. The second takes a quarter of them, 500 by default, and plays thirty
 * deeds in each.
 */
const COUNT = Number(process.env.QUORVINE_RANDOM_TEXTS ?? 2000);
const VOCABULARY = ['a', 'b', 'a.', 'the'];

/** A character knows its writing and its place in it, and so a word is named by its first character. */
type Character = { character: string; writing: string; place: number };
/**
 * `from` and `to` are places in the character list as it was when read. A splice makes them stale,
 * so the words must be read again before the next change.
 */
type Word = { text: string; writing: string; id: string; from: number; to: number };

const write = (writing: string, text: string): Character[] =>
  [...text].map((character, place) => ({ character, writing, place }));

function readWords(characters: readonly Character[]): Word[] {
  const text = characters.map(({ character }) => character).join('');
  return [...text.matchAll(/\S+/g)].map(({ 0: word, index }) => {
    const { writing, place } = characters[index];
    return { text: word, writing, id: `${writing}:${place}`, from: index, to: index + word.length };
  });
}

const toText = (characters: readonly Character[]) =>
  toTracedText(characters.map(({ character, writing, place }) => [writing, character, place]));

/**
 * Walks the runs and the plain text side by side: `index` goes on from run to run, so the runs
 * must cover the text in order and without gaps. A run ['old', 4, 2] gives the next two characters
 * the places 4 and 5. A text without an origin yields no characters.
 */
function toCharacters(text: JsonContent): Character[] {
  const characters = getEditorJsonText(text);
  let index = 0;
  return (text.origin?.runs ?? []).flatMap(([writing, start, length]) =>
    Array.from({ length }, (_, offset) => ({ character: characters[index++], writing, place: start + offset })),
  );
}

/** The text as an editor saves it: what replaces words is named by them. */
function withNamedReplacements(before: readonly Character[], after: readonly Character[]): Character[] {
  const [old, text] = [before, after].map(toText);
  const [known, now] = [old, text].map(({ content, origin }) => ({
    lines: toLines(content),
    runs: origin?.runs ?? [],
  }));
  // Only the runs change, the words stay as they are. Two sides that made the same correction can
  // thus hold the same word id, which the first test has to allow for.
  return toCharacters({ ...text, origin: text.origin && { ...text.origin, runs: getNamedRuns(known, now) } });
}

const choosePhrase = (roll: Roll) =>
  Array.from({ length: 1 + roll(3) }, () => VOCABULARY[roll(VOCABULARY.length)]).join(' ');

/**
 * Needs at least one word. Takes one to three, or fewer where the text ends first.
 */
function removePhrase(text: Character[], words: Word[], roll: Roll) {
  const first = roll(words.length);
  let { from } = words[first];
  let { to } = words[Math.min(words.length - 1, first + roll(3))];
  // One adjoining blank goes along, so that "a b the" without its "b" becomes "a the" and not "a
  // the". At the start only the blank behind can go, at the end only the one before. If all words
  // go, there is none to take.
  if (to < text.length && (from === 0 || roll(2))) to++;
  else if (from > 0) from--;
  text.splice(from, to - from);
}

function addPhrase(text: Character[], words: Word[], roll: Roll, writing: string) {
  const [phrase, next] = [choosePhrase(roll), roll(words.length + 1)];
  // Between two words the text reads the same either way, but the new blank lies before the phrase
  // in one case and behind it in the other.
  const isBehind = next === words.length || (next > 0 && roll(2) > 0);
  // Must come first: without words `next` is 0 and `isBehind` is true, so the next branch would
  // look for the word at -1.
  if (words.length === 0) text.push(...write(writing, phrase));
  else if (isBehind) text.splice(words[next - 1].to, 0, ...write(writing, ` ${phrase}`));
  else text.splice(words[next].from, 0, ...write(writing, `${phrase} `));
}

function edit(characters: readonly Character[], roll: Roll, name: string): Character[] {
  const text = [...characters];
  // One to three changes. `count` gives each added phrase a writing of its own, by which listAdded
  // tells neighbouring phrases apart.
  for (let count = 1 + roll(3); count > 0; count--) {
    const words = readWords(text);
    if (words.length > 0 && roll(2)) removePhrase(text, words, roll);
    else addPhrase(text, words, roll, `${name}${count}`);
  }
  // Compared with the text before all the changes, not with the steps between them.
  return withNamedReplacements(characters, text);
}

/** The phrases that somebody has added before each of the words that stay, and at the end. */
function listAdded(words: readonly Word[], old: ReadonlySet<string>, kept: readonly Word[]): string[][][] {
  // Ends up with one entry more than there are kept words. If "the a" was added in one go between
  // the kept "a" and "b", the result is [[], [['the', 'a']], []].
  const gaps: string[][][] = [[]];
  let last: string | undefined;
  for (const { id, text, writing } of words) {
    const phrases = gaps[gaps.length - 1];
    if (kept.some((word) => word.id === id)) gaps.push([]);
    else if (!old.has(id) && writing === last) phrases[phrases.length - 1].push(text);
    else if (!old.has(id)) phrases.push([text]);
    // An old word ends the phrase before it, even if the other side has removed that word.
    last = old.has(id) ? undefined : writing;
  }
  return gaps;
}

/** Whether the words are those that stay, and between them the phrases of both, each in its order and unbroken. */
function isJoined(found: readonly string[], kept: readonly Word[], gaps: string[][][][], gap = 0): boolean {
  const [own, others] = gaps.map((side) => side[gap]);
  // Once both sides have used up their phrases in this gap, the next word found must be the kept
  // one, or nothing may be left after the last gap.
  if (own.length + others.length === 0) {
    if (gap === kept.length) return found.length === 0;
    return found[0] === kept[gap].text && isJoined(found.slice(1), kept, gaps, gap + 1);
  }
  // Both orders have to be tried, as phrases may begin alike. With ['a'] and ['a', 'b'] in "a b
  // a", taking the single "a" first leads nowhere, but "a b" first leaves just the "a".
  return gaps.some((side, index) => {
    const [phrase, ...rest] = side[gap];
    if (!phrase?.every((word, place) => found[place] === word)) return false;
    // `with` copies, so a failed attempt leaves the gaps intact for the other side.
    return isJoined(found.slice(phrase.length), kept, gaps.with(index, side.with(gap, rest)), gap);
  });
}

it('keeps what one has added, once and unbroken, and nothing of what one has removed', () => {
  for (let seed = 0; seed < COUNT; seed++) {
    const roll = createDice(seed);
    // One text in eight starts empty, so that both sides can only add.
    const before = write('old', roll(8) ? `${choosePhrase(roll)} ${choosePhrase(roll)}` : '');
    const sides = ['ann', 'bob'].map((name) => edit(before, roll, name));
    const merged = getEditorJsonText(mergeTexts(toText(before), toText(sides[0]), toText(sides[1])));

    const [old, ...written] = [before, ...sides].map(readWords);
    const ids = new Set(old.map(({ id }) => id));
    const kept = old.filter(({ id }) => written.every((words) => words.some((word) => word.id === id)));
    // The same correction by both counts once.
    const [own, others] = written;
    // Old words stay in the list although the others have them too, since listAdded needs them to
    // find the gaps.
    const ownAlone = own.filter(({ id }) => ids.has(id) || !others.some((word) => word.id === id));
    const gaps = [ownAlone, others].map((words) => listAdded(words, ids, kept));
    const isSound = isJoined(merged.split(' ').filter(Boolean), kept, gaps);
    const texts = [before, ...sides].map((characters) => characters.map(({ character }) => character).join(''));
    if (!isSound || /^ | {2}/.test(merged)) expect.fail(`seed ${seed}: "${texts.join('", "')}" became "${merged}"`);
  }
});

type Edit = { base: JsonContent; edited: JsonContent; isReplay: boolean };
/**
 * The service and the windows apply steps in the same way. Otherwise they could not arrive at the
 * same text.
 */
const apply = (text: JsonContent, { base, edited, isReplay }: Edit) => mergeTexts(base, edited, text, { isReplay });

/** One step of somebody's, as the undo keeps it: what it led from, and to. */
type Step = { name: string; before: JsonContent; after: JsonContent };

function createWindow(name: string, text: JsonContent) {
  // `unanswered` holds the unsent steps too, and keeps each until the service has answered it.
  return { name, text, unsent: [] as Edit[], unanswered: [] as Edit[], inbox: [] as (JsonContent | 'answer')[] };
}

it('leaves three windows and the service with one text, and undo and redo each with its own words', () => {
  for (let seed = 0; seed < COUNT / 4; seed++) {
    const roll = createDice(seed);
    const start = toText(write('old', roll(3) ? 'a a. the a' : ''));
    let stored = start;
    const windows = ['ann', 'bob', 'cy'].map((name) => ({
      ...createWindow(name, start),
      stacks: { undo: [] as Step[], redo: [] as Step[] },
    }));
    type Window = (typeof windows)[number];
    /** Who wrote each word, and who has removed it. */
    const authors = new Map(readWords(toCharacters(start)).map(({ id }) => [id, ['old']]));
    const removers = new Map<string, string[]>();
    const undone = new Map<string, boolean>();

    function change(window: Window, edited: JsonContent, isReplay = false) {
      const step = { base: window.text, edited, isReplay };
      window.text = edited;
      window.unsent.push(step);
      window.unanswered.push(step);
    }
    function type(window: Window, name: string) {
      const before = window.text;
      const after = toText(edit(toCharacters(before), roll, name));
      const [old, words] = [before, after].map((text) => readWords(toCharacters(text)).map(({ id }) => id));
      for (const id of words) if (!old.includes(id)) authors.set(id, [...(authors.get(id) ?? []), name]);
      for (const id of old) if (!words.includes(id)) removers.set(id, [...(removers.get(id) ?? []), name]);
      change(window, after);
      window.stacks.undo.push({ name, before, after });
      // The steps dropped here stay marked as undone, so their words are still expected to be
      // gone.
      window.stacks.redo = [];
    }
    function replay(window: Window, isUndo: boolean) {
      const { undo, redo } = window.stacks;
      const step = (isUndo ? undo : redo).pop();
      if (!step) return;
      const now = window.text;
      const { name, before, after } = step;
      // An undo is an edit that leads from the later text back to the earlier one, merged into
      // whatever the window shows now.
      const [base, edited] = isUndo ? [after, before] : [before, after];
      change(window, mergeTexts(base, edited, now, { isSeen: true, isReplay: true }), true);
      undone.set(name, isUndo);
      // The opposite step is kept with the texts of this moment, not those of the first typing, so
      // that it reverses what the replay really did.
      if (isUndo) redo.push({ name, before: window.text, after: now });
      else undo.push({ name, before: now, after: window.text });
    }
    function serve(window: Window) {
      const step = window.unsent.shift();
      if (!step) return;
      stored = apply(stored, step);
      // The sender gets no text, only a sign in the same queue, and so in order with the news from
      // others.
      for (const each of windows) each.inbox.push(each === window ? 'answer' : stored);
    }
    function receive(window: Window) {
      const news = window.inbox.shift();
      // The window already shows its own step, so the text stays. After news, the steps still
      // unanswered are laid over the new text in their order.
      if (news === 'answer') window.unanswered.shift();
      else if (news) window.text = window.unanswered.reduce(apply, news);
    }

    for (let round = 0; round < 30; round++) {
      const window = windows[roll(3)];
      const deed = roll(7);
      if (deed === 0) type(window, `${window.name}${round}x`);
      else if (deed < 3) replay(window, deed === 1);
      else if (deed < 5) serve(window);
      else receive(window);
    }
    // All steps must be served before the inboxes are emptied, since serving fills them again.
    for (const window of windows) while (window.unsent.length > 0) serve(window);
    for (const window of windows) while (window.inbox.length > 0) receive(window);

    for (const { text } of windows) expect(text, `seed ${seed}`).toEqual(stored);
    const found = readWords(toCharacters(stored)).map(({ id }) => id);
    for (const [id, names] of authors) {
      const [count, by] = [found.filter((each) => each === id).length, removers.get(id) ?? []];
      // A step that was undone and then redone counts as well, because `has` ignores which of the
      // two came last.
      const changes = by.length + names.filter((name) => undone.has(name)).length;
      // Of two who have written or removed a word, one may take it away or bring it back.
      if (changes > 1 || (changes > 0 && names.length > 1)) {
        expect(count, `${id} in seed ${seed}`).toBeLessThan(2);
        continue;
      }
      // Here at most one thing has happened to the word. It is gone if its writing is undone, or
      // if its removal still stands.
      const isGone = names.some((name) => undone.get(name)) || by.some((name) => !undone.get(name));
      expect(count, `${id} in seed ${seed}`).toBe(isGone ? 0 : 1);
    }
  }
});
