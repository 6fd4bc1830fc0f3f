/*
 * Tries `mergeTexts` directly on documents of nodes, most of them written as short strings with
 * one paragraph per line. Each case has a base, an edit and a stored text, in this order, and the
 * order matters: where both sides add at one place, the stored words come first, while a replay
 * puts the edited ones first. Tables of small cases are followed by tests of structure, keys and
 * origins, then by random edits and very long paragraphs. Many cases compare the plain text of the
 * result, and those about structure compare its nodes.
 */
import { describe, expect, it } from 'vitest';
import { createDice } from '../../testing/dice.ts';
import type { JsonContent, JsonNode } from '../jsonContent.ts';
import { getEditorJsonText } from '../richContentQueries.ts';
import { mergeTexts } from './mergeTexts.ts';
import { toTracedText } from './testing/tracedText.ts';
import { toLines } from './textLines.ts';
import { readOrigin, withOrigin } from './textOrigin.ts';

/**
 * An empty text gives a paragraph without `content`, since an editor's text nodes may not be
 * empty. Without a key there are no `attrs` at all, which matters where whole nodes are compared.
 */
const paragraph = (text: string, key?: string): JsonNode => ({
  type: 'paragraph',
  ...(key && { attrs: { key } }),
  ...(text && { content: [{ type: 'text', text }] }),
});
/** "a: Oak" is a paragraph with the key "a". */
const toDocument = (lines: string): JsonContent => ({
  type: 'doc',
  content: lines.split('\n').map((line) => {
    // A key is a single letter or digit right before a colon. "a:" gives the key "a" and an empty
    // text, while "Today: Call Ann." has no key and stays whole, as its colon comes after five
    // letters.
    const [, key, text] = line.match(/^(?:(\w): ?)?(.*)$/) ?? [];
    return paragraph(text, key);
  }),
});

/**
 * Gives back the text alone, so a case that goes through here says nothing about keys or marks.
 */
const mergeWritten = (base: string, edited: string, stored: string) =>
  getEditorJsonText(mergeTexts(toDocument(base), toDocument(edited), toDocument(stored)));

describe('two edits of one text', () => {
  // The columns are the base, the edit, the stored text and the result. New words at one place
  // stand with the stored ones first: "here" and "there" behind "one tree" give "one tree here
  // there". The same correction on both sides stands once. Blanks count too: when " alpha" goes
  // and " beta" comes, one blank must be left between "Friday." and "beta". The farmer emoji takes
  // five UTF-16 units, so a cut between units would break it.
  it.each([
    ['words at both ends', 'one tree', 'big one tree', 'one tree here', 'big one tree here'],
    ['words at the same end', 'one tree', 'one tree there', 'one tree here', 'one tree here there'],
    ['a word that grew while another followed', 'Hel', 'Hello', 'Hel, yes', 'Hello, yes'],
    ['a word that both replaced', 'a red tree', 'a blue tree', 'a green tree', 'a green blue tree'],
    ['a removed word beside a new one', 'a very old tree', 'a old tree', 'a very old oak tree', 'a old oak tree'],
    ['the same correction', 'teh tree', 'the tree', 'the tree', 'the tree'],
    [
      'the same correction among other edits',
      'a teh tree',
      'plant a the tree',
      'a the tree here',
      'plant a the tree here',
    ],
    ['first words', '', 'Oak', 'Ash', 'Ash Oak'],
    [
      'a sentence like one that was removed',
      'Wait. Call the printer.',
      'Wait.',
      'Wait. Call the plumber. Call the printer.',
      'Wait. Call the plumber. ',
    ],
    [
      'a sentence behind one that was removed',
      'Call Ann. Write Bob.',
      'Call Ann.',
      'Today: Call Ann. Write Bob. Ask Cy.',
      'Today: Call Ann. Ask Cy.',
    ],
    ['a blank after a full stop', 'Friday. alpha', 'Friday.', 'Friday. alpha beta', 'Friday. beta'],
    ['a blank after a bracket', 'Friday (or) not', 'Friday (or)', 'Friday (or) not yet', 'Friday (or) yet'],
    ['text without blanks', '你好', '你好吗', '您好', '您好吗'],
    ['emoji of several characters', 'a 👩‍🌾', 'a 👩‍🌾 b', '🇩🇪 a 👩‍🌾', '🇩🇪 a 👩‍🌾 b'],
  ])('keeps %s', (_name, base, edited, stored, merged) => {
    expect(mergeWritten(base, edited, stored)).toBe(merged);
  });

  // Equal keys tell which paragraphs belong together, but the windows may have made different
  // ones, and then the texts have to do. A removed paragraph goes if the other side left it alone,
  // and comes back whole if the other side wrote in it: "Ash wood", not "wood". In the case of the
  // joined paragraph, the blank that the join put behind "Oak" is new and therefore stays.
  it.each([
    [
      'paragraphs that each has changed',
      'a: Oak\nb: Ash',
      'a: Oak tree\nb: Ash',
      'a: Oak\nb: Ash wood',
      'Oak tree\nAsh wood',
    ],
    ['new paragraphs', 'a: Oak', 'a: Oak\nb: Elm', 'c: Fir\na: Oak', 'Fir\nOak\nElm'],
    [
      'a paragraph that one removed and the other went on with',
      'a: Oak\nb: Ash',
      'a: Oak',
      'a: Oak\nb: Ash wood',
      'Oak\nAsh wood',
    ],
    ['a removed paragraph', 'a: Oak\nb: Ash', 'a: Oak', 'a: Oak tree\nb: Ash', 'Oak tree'],
    [
      'paragraphs whose keys the windows made themselves',
      'Oak\nAsh',
      'a: Oak tree\nb: Ash',
      'c: Oak\nd: Ash wood',
      'Oak tree\nAsh wood',
    ],
    ['an empty text that both filled', 'a:', 'a: Oak', 'a: Ash', 'Ash Oak'],
    [
      'a word in the second half of a paragraph that the other has split',
      'a: Oak and ash',
      'a: Oak\nb: and ash',
      'a: Oak and ash wood',
      'Oak\nand ash wood',
    ],
    [
      'a word in a paragraph that the other has joined',
      'a: Oak\nb: Ash',
      'a: Oak Ash',
      'a: Oak\nb: Ash wood',
      'Oak Ash wood',
    ],
    [
      'a word in a paragraph that the other has moved',
      'a: Oak\nb: Ash',
      'b: Ash\na: Oak',
      'a: Oak tree\nb: Ash',
      'Ash\nOak tree',
    ],
    [
      'a paragraph that one removed while the other joined it with the one before',
      'a: Oak\nb: Ash\nc: Elm',
      'a: Oak\nc: Elm',
      'a: Oak Ash\nc: Elm',
      'Oak \nElm',
    ],
    ['sentences at the same end', 'a: Oak.', 'a: Oak. Ash.', 'a: Oak. Elm.', 'Oak. Elm. Ash.'],
  ])('keeps %s', (_name, base, edited, stored, merged) => {
    expect(mergeWritten(base, edited, stored)).toBe(merged);
  });

  // The same three texts stand in the table above, where the merge without `isSeen` brings back
  // "Ash wood". With it the removal of "Ash" holds, and just the new word is left.
  it('takes a paragraph back without what somebody else has written into it', () => {
    const [base, edited, stored] = ['a: Oak\nb: Ash', 'a: Oak', 'a: Oak\nb: Ash wood'].map(toDocument);
    expect(getEditorJsonText(mergeTexts(base, edited, stored, { isSeen: true }))).toBe('Oak\nwood');
  });

  // Without a base the two texts stay two paragraphs. An empty paragraph that both have filled
  // gives one line instead, "Ash Oak".
  it('keeps both first texts of a note that had none', () => {
    expect(getEditorJsonText(mergeTexts(undefined, toDocument('a: Oak'), toDocument('b: Ash')))).toBe('Ash\nOak');
  });

  it('joins marks, ticks and styles with the other one’s words', () => {
    const item = (checked: boolean, ...content: JsonNode[]): JsonContent => ({
      type: 'doc',
      content: [
        {
          type: 'taskList',
          content: [{ type: 'taskItem', attrs: { checked }, content: [{ type: 'paragraph', content }] }],
        },
      ],
    });
    const bold = [{ type: 'bold' as const }];
    // The edit ticks the item and makes "here" bold, which cuts the text in two behind "Dig ". The
    // stored "right " lands exactly at that cut.
    const merged = mergeTexts(
      item(false, { type: 'text', text: 'Dig here' }),
      item(true, { type: 'text', text: 'Dig ' }, { type: 'text', text: 'here', marks: bold }),
      item(false, { type: 'text', text: 'Dig right here' }),
    );
    // "right " must not become bold, and it has to share one text node with "Dig ", as the nodes
    // themselves are compared.
    expect(merged).toEqual(
      item(true, { type: 'text', text: 'Dig right ' }, { type: 'text', text: 'here', marks: bold }),
    );
  });
});

it('puts one title before a text that two conversions have titled', () => {
  // Title and note share the word "Call" and the full stop, so their words alone do not tell them
  // apart.
  const [title, note] = [paragraph('Call Bob.'), toTracedText([['old', 'Call Ann.']])];
  const titled = { ...note, content: [title, ...note.content] };
  // The inner merge puts the title in for the first conversion. The outer one brings the same
  // title again from the same base, and must find it there already.
  expect(mergeTexts(note, titled, mergeTexts(note, titled, note)).content).toEqual(titled.content);
});

it('keeps a title that was put before a text without an editor, though somebody takes words like it away', () => {
  const [title, note] = [paragraph('Call Bob.'), toTracedText([['old', 'Call Ann.']])];
  const titled = mergeTexts(note, { ...note, content: [title, ...note.content] }, note);
  const { root, runs } = readOrigin(titled, toLines(titled.content));
  // Leaves the title alone in the text, with the origin it got in the merge: the first field of
  // the first run, from 0 on, with the 9 characters of "Call Bob.".
  const left = withOrigin({ ...titled, content: [title] }, root, [[runs[0][0], 0, 'Call Bob.'.length]]);
  // The edit removes all of "Call Ann.". If words were compared without their origin, the title's
  // "Call" could pass for the removed one and go with it.
  expect(getEditorJsonText(mergeTexts(note, toTracedText([]), left))).toBe('Call Bob.');
});

it('keeps an item that was added while the list became a checklist', () => {
  const list = (type: 'bulletList' | 'taskList', ...texts: string[]): JsonContent => {
    // The type of an item has to fit its list, so a change of the list changes each item as well.
    const itemType = type === 'taskList' ? 'taskItem' : 'listItem';
    const content = texts.map((text): JsonNode => ({ type: itemType, content: [paragraph(text)] }));
    return { type: 'doc', content: [{ type, content }] };
  };
  const merged = mergeTexts(
    list('bulletList', 'Dig', 'Sow'),
    list('taskList', 'Dig', 'Sow'),
    list('bulletList', 'Dig', 'Sow', 'Water'),
  );
  // "Water" was added as a listItem of a bulletList. It has to come out as a taskItem in the same
  // list as the others, not in a second list behind them.
  expect(merged).toEqual(list('taskList', 'Dig', 'Sow', 'Water'));
});

it('keeps lists apart, and items with all that is in them', () => {
  const block =
    (type: JsonNode['type']) =>
    (...content: JsonNode[]): JsonNode => ({ type, content });
  const [list, item, quote] = (['bulletList', 'listItem', 'blockquote'] as const).map(block);
  // Two lists stand side by side, and so do two quotes. Joining neighbours of one type would lose
  // these borders. The first item also holds two paragraphs and a nested list, and the second one
  // is empty.
  const toText = (first: string, last: string): JsonContent => ({
    type: 'doc',
    content: [
      list(
        item(paragraph(first), paragraph('Ash'), list(item(paragraph('Elm')), item(paragraph('Fir')))),
        item(paragraph('')),
      ),
      list(item(paragraph('Yew'))),
      quote(paragraph('Box'), paragraph('Bay')),
      quote(paragraph(last)),
    ],
  });
  const merged = mergeTexts(toText('Oak', 'Nut'), toText('Oak tree', 'Nut'), toText('Oak', 'Nut tree'));
  expect(merged).toEqual(toText('Oak tree', 'Nut tree'));
});

it('moves a nested item up when the one that held it has gone', () => {
  const list = (...content: JsonNode[]): JsonNode => ({
    type: 'bulletList',
    content: [{ type: 'listItem', content }],
  });
  const toText = (...content: JsonNode[]): JsonContent => ({ type: 'doc', content });
  const [oak, ash, elm] = ['Oak', 'Ash', 'Elm'].map((text) => paragraph(text));
  // The edit removes Ash while the stored text hangs Elm below it. Ash is unchanged and goes, Elm
  // is new and stays. With nothing left to hold it, Elm moves from the second level to the first.
  const merged = mergeTexts(toText(oak, list(ash)), toText(oak), toText(oak, list(ash, list(elm))));
  expect(merged).toEqual(toText(oak, list(elm)));
});

it('gives each block a key of its own, however often a stored text has the same', () => {
  // 8000 paragraphs share the key "a", and the last one has "b", which makes 8001 blocks.
  const toText = (last: string) => toDocument(`${'a: Oak\n'.repeat(8000)}b: ${last}`);
  const { content } = mergeTexts(toText('Elm'), toText('Elm tree'), toText('Old elm'));
  // A missing key counts as one value in the set, so two blocks without a key would fail here just
  // as two with the same key.
  expect(new Set(content.map(({ attrs }) => attrs?.key)).size).toBe(8001);
});

it('copes with items that lie in no list', () => {
  const toText = (...content: JsonNode[]): JsonContent => ({ type: 'doc', content });
  // The outer item has no list around it, and the inner one has no content either. Both must come
  // through as they are, between the two new paragraphs.
  const bare: JsonNode = { type: 'listItem', content: [{ type: 'listItem' }] };
  expect(mergeTexts(toText(bare), toText(bare, paragraph('Oak')), toText(paragraph('Ash'), bare))).toEqual(
    toText(paragraph('Ash'), bare, paragraph('Oak')),
  );
});

describe('words that an undo or redo brings back', () => {
  // Here the edit goes first: "Ann." and "Bob." behind "Oak." give "Oak. Ann. Bob.", where the
  // merge without `isReplay` puts the stored sentence first. Words that come back thus stand next
  // to the words they stood beside before.
  it.each([
    ['behind the same word', 'a: Oak.', 'a: Oak. Ann.', 'a: Oak. Bob.', 'Oak. Ann. Bob.'],
    ['as the first ones', 'a:', 'a: Ann.', 'a: Bob.', 'Ann. Bob.'],
    ['before the same word', 'a: Oak.', 'a: Ann. Oak.', 'a: Bob. Oak.', 'Ann. Bob. Oak.'],
    ['as the next paragraph', 'a: Oak.', 'a: Oak.\nb: Ann.', 'a: Oak.\nc: Bob.', 'Oak.\nAnn.\nBob.'],
    ['as the first paragraph', 'a: Oak.', 'b: Ann.\na: Oak.', 'c: Bob.\na: Oak.', 'Ann.\nBob.\nOak.'],
    ['before a new paragraph', 'a: Oak.', 'a: Oak. Ann.', 'a: Oak.\nc: Bob.', 'Oak. Ann.\nBob.'],
    ['before a word that has grown', 'a: Oak', 'a: Oak, Ann', 'a: Oaks', 'Oaks, Ann'],
  ])('stand %s again, and what somebody else has written there follows', (_name, left, whole, stored, merged) => {
    const [base, edited, others] = [left, whole, stored].map(toDocument);
    // None of these edits removes anything, so `isSeen` must make no difference.
    for (const isSeen of [true, false])
      expect(getEditorJsonText(mergeTexts(base, edited, others, { isSeen, isReplay: true }))).toBe(merged);
  });

  it('do not part a sentence that somebody is writing', () => {
    const [left, stored] = ['Bob', 'Bob goes on'].map((text) => toTracedText([['bob', text]]));
    // "Ann and " has 8 characters, so the second piece from "ann" counts on from there, and the
    // two are halves of one text around "Bob".
    const whole = toTracedText([
      ['ann', 'Ann and '],
      ['bob', 'Bob'],
      ['ann', ' were here.', 8],
    ]);
    const merged = mergeTexts(left, whole, stored, { isReplay: true });
    // " goes on" continues the piece from "bob" and stays attached to it, ahead of " were here.",
    // although a replay otherwise puts the returning words first.
    expect(getEditorJsonText(merged)).toBe('Ann and Bob goes on were here.');
  });
});

const OLD_WORDS = ['oak', 'ash', 'elm', 'fir', 'the', 'a', 'and'];

/** Words and paragraphs go, come and are joined. Every new word is told from all others. */
function edit(text: string[][], roll: (sides: number) => number, name: string) {
  // Both sides start from the same `text`, so each line is copied before words are spliced in or
  // out.
  const edited = text.map((words) => [...words]);
  const added: string[] = [];
  for (let count = 1 + roll(4); count > 0; count--) {
    const at = roll(edited.length);
    const words = edited[at];
    const word = `${name}${count}`;
    const kind = roll(5);
    // `roll(words.length + 1)` can point behind the last word, and then nothing is removed. The
    // next branch spares the only paragraph and those with new words. Where it does not apply, a
    // word is inserted instead.
    if (kind === 0) words.splice(roll(words.length + 1), 1);
    else if (kind === 1 && edited.length > 1 && !words.some((each) => added.includes(each))) edited.splice(at, 1);
    else if (kind === 2) {
      edited.splice(at, 0, [word]);
      added.push(word);
    } else {
      words.splice(roll(words.length + 1), 0, word);
      added.push(word);
    }
  }
  // A word that was added in one round can be removed in a later one, so just those still in the
  // text are expected.
  return { edited, added: added.filter((word) => edited.flat().includes(word)) };
}

it('loses no new word of either side, and adds none twice', () => {
  const toText = (text: string[][]) => toDocument(text.map((words) => words.join(' ')).join('\n'));
  for (let seed = 0; seed < 3000; seed++) {
    const roll = createDice(seed);
    // One to four paragraphs of up to six words, drawn from seven. Words repeat often, so many of
    // them could be matched in more than one way.
    const before = Array.from({ length: 1 + roll(4) }, () =>
      Array.from({ length: roll(7) }, () => OLD_WORDS[roll(OLD_WORDS.length)]),
    );
    const [ann, bob] = ['ann', 'bob'].map((name) => edit(before, roll, name));
    const [base, edited, stored] = [before, ann.edited, bob.edited].map(toText);

    const merged = mergeTexts(base, edited, stored);
    const words = getEditorJsonText(merged).split(/\s+/);
    // New words have a digit in them and old ones do not. Sorting leaves their order open, but as
    // the lists keep duplicates, a word that stands twice fails as surely as a lost one. The seed
    // in the message repeats the failing case.
    expect(words.filter((word) => /\d/.test(word)).sort(), `seed ${seed}`).toEqual([...ann.added, ...bob.added].sort());
  }
});

describe('a very long paragraph', () => {
  it('keeps thousands of words that each has changed', () => {
    // 7919 and 5000 have no common factor, so 5000 words in a row all differ and each occurs four
    // times in the base. `rewrite(0)` and `rewrite(5)` change 2000 words each, with four unchanged
    // words between any two changes.
    const rewrite = (...places: number[]) =>
      `a: ${Array.from({ length: 20_000 }, (_, index) => (places.includes(index % 10) ? 'new' : `w${(index * 7919) % 5000}`)).join(' ')}`;
    expect(`a: ${mergeWritten(rewrite(), rewrite(0), rewrite(5))}` === rewrite(0, 5)).toBe(true);
  });

  it('is not searched anew from every word for what the other has written', () => {
    // The stored text fits the edit for 30,000 words and fails at "c". Starting over from each of
    // the first 30,000 words would take some 900 million comparisons.
    const [edited, stored] = [`${'a '.repeat(60_000)}b`, `${'a '.repeat(30_000)}c`];
    // Neither text contains the other, so both must stand in full, the stored one first.
    expect(mergeWritten('a:', `a: ${edited}`, `a: ${stored}`) === `${stored} ${edited}`).toBe(true);
  });
});
