/*
 * Merges random edits of two writers and checks that words are neither lost, doubled nor put out
 * of order, and that two windows and a service end with one text. Seeded dice build a text as
 * plain lines of words and then change it step by step. The lines turn into one of three stored
 * formats only when they go to the merge, and its result is read back as words. Since no two words
 * of a text are alike, each can be followed through splits, joins and moves. Failure messages name
 * the seed, so that a case can be run again.
 */
import { expect, it } from 'vitest';
import { createDice, type Roll } from '../../testing/dice.ts';
import type { JsonContent, JsonNode } from '../jsonContent.ts';
import { createRawBlock, type RawContent } from '../rawContent.ts';
import { mergeRichTexts } from './mergeRichTexts.ts';
import { type OriginRun, withOrigin } from './textOrigin.ts';

type Line = { key: string; type: 'paragraph' | 'heading' | 'item'; words: string[] };

/** A word in capitals is bold. */
const isBold = (word: string) => word !== word.toLowerCase();

function toNodes(lines: Line[]): JsonContent {
  const content: JsonNode[] = [];
  for (const { key, type, words } of lines) {
    const texts = words.map((word, index): JsonNode => {
      // The blank behind a word lies in the word's own node, so it is bold along with it. The last
      // word has none.
      const text = `${word.toLowerCase()}${index < words.length - 1 ? ' ' : ''}`;
      return { type: 'text', text, ...(isBold(word) && { marks: [{ type: 'bold' }] }) };
    });
    const block: JsonNode = {
      type: type === 'item' ? 'paragraph' : type,
      attrs: { key },
      ...(texts.length > 0 && { content: texts }),
    };
    const item: JsonNode = { type: 'listItem', attrs: { key: `${key}i` }, content: [block] };
    // Items in a row share one list: the first opens it and the next goes into it. A line of
    // another type in between ends the list.
    const last = content.at(-1);
    if (type !== 'item') content.push(block);
    else if (last?.type === 'bulletList') last.content?.push(item);
    else content.push({ type: 'bulletList', attrs: { key: `${key}l` }, content: [item] });
  }
  return { type: 'doc', content };
}

/** The lines from a window that has followed who wrote what: each word, and the blank behind it, has its own name. */
function toTracedNodes(lines: Line[]): JsonContent {
  // The runs must cover exactly the characters that `toNodes` writes: `old0a old0b` gives 5, 1 and
  // 5, which makes 11. With any other sum `readOrigin` would drop them.
  const runs = lines.flatMap(({ words }) =>
    words.flatMap((word, index): OriginRun[] => {
      const name = word.toLowerCase();
      const blank: OriginRun[] = index < words.length - 1 ? [[`${name} `, 0, 1]] : [];
      return [[name, 0, word.length], ...blank];
    }),
  );
  return withOrigin(toNodes(lines), 'root', runs);
}

const BLOCK_TYPES = { paragraph: 'unstyled', heading: 'header-one', item: 'unordered-list-item' } as const;

function toBlocks(lines: Line[]): RawContent {
  const blocks = lines.map(({ key, type, words }) => {
    let offset = 0;
    const places = words.map((word) => {
      const place = { word, offset };
      // The blank counts for the offset but not for the range: in `old0a OLD0B` the bold range
      // begins at 6 and is 5 long.
      offset += word.length + 1;
      return place;
    });
    const bold = places.filter(({ word }) => isBold(word));
    const inlineStyleRanges = bold.map(({ word, offset }) => ({ offset, length: word.length, style: 'BOLD' }));
    // The key has to follow the spread, or the random one from `createRawBlock` would stay and
    // equal lines would give unequal blocks.
    return { ...createRawBlock(words.join(' ').toLowerCase()), key, type: BLOCK_TYPES[type], inlineStyleRanges };
  });
  return { blocks, entityMap: {} };
}

/**
 * A node with a child that has no text is a container and is read from within. A text block
 * without content gives an empty line.
 */
const getNodeLines = (nodes: JsonNode[]): string[] =>
  nodes.flatMap(({ content = [] }) =>
    content.some(({ text }) => text === undefined)
      ? getNodeLines(content)
      : content.map(({ text, marks }) => (marks ? text?.toUpperCase() : text?.toLowerCase())).join(''),
  );

const FORMATS = { nodes: toNodes, 'traced nodes': toTracedNodes, blocks: toBlocks };

type Written = { lines: Line[]; deleted: Set<string>; hasMoved: boolean };

/** What one person does to a text in a few steps. Every new word is told from all others. */
function write(text: Line[], roll: Roll, name: string): Written {
  // Both writers start from the same text, so the steps may only change copies, of the word arrays
  // too.
  const lines = text.map((line) => ({ ...line, words: [...line.words] }));
  const deleted = new Set<string>();
  let hasMoved = false;
  function remove(words: string[]) {
    for (const word of words) deleted.add(word.toLowerCase());
  }

  for (let count = 1 + roll(4); count > 0; count--) {
    // There is a line to pick at each step, since neither `drop` nor `join` takes the last one.
    const at = roll(lines.length);
    const { words } = lines[at];
    // The place may lie behind the last word: `insert` then appends, `split` adds an empty line,
    // and `delete` and `format` change nothing.
    const place = roll(words.length + 1);
    const key = `${name}${count}`;
    const steps = {
      insert: () => words.splice(place, 0, `${key}w`),
      delete: () => remove(words.splice(place, 1 + roll(2))),
      format: () => words.splice(place, 1, ...words.slice(place, place + 1).map((word) => word.toUpperCase())),
      split: () => lines.splice(at + 1, 0, { ...lines[at], key, words: words.splice(place) }),
      // These words only change their line. They are not noted as deleted, so the merge has to
      // keep them.
      join: () => at > 0 && lines[at - 1].words.push(...lines.splice(at, 1)[0].words),
      add: () => lines.splice(at, 0, { key, type: 'paragraph', words: [`${key}w`, `${key}v`] }),
      drop: () => lines.length > 1 && remove(lines.splice(at, 1)[0].words),
      turn: () => Object.assign(lines[at], { type: (['paragraph', 'heading', 'item'] as const)[roll(3)] }),
      move: () => {
        hasMoved = true;
        // The target is rolled before the line is taken out. With three lines it can be 2, which
        // is then the end of the remaining two.
        lines.splice(roll(lines.length), 0, ...lines.splice(at, 1));
      },
    };
    const names = Object.keys(steps) as (keyof typeof steps)[];
    steps[names[roll(names.length)]]();
  }
  return { lines, deleted, hasMoved };
}

/**
 * One to five lines with up to five words each, or none. `old2c` is the third word of the third
 * line.
 */
const createText = (roll: Roll): Line[] =>
  Array.from({ length: 1 + roll(5) }, (_, line) => ({
    key: `k${line}`,
    type: (['paragraph', 'heading', 'item'] as const)[roll(3)],
    words: Array.from({ length: roll(6) }, (_, word) => `old${line}${'abcdef'[word]}`),
  }));

const getWords = (text: JsonContent | RawContent) =>
  ('blocks' in text
    ? text.blocks.map(({ text, inlineStyleRanges }) => {
        const isBoldAt = (at: number) =>
          inlineStyleRanges.some(({ offset, length }) => at >= offset && at < offset + length);
        // This counts code points and the ranges count UTF-16 units, which agree as long as the
        // words are ASCII.
        return [...text]
          .map((character, at) => (isBoldAt(at) ? character.toUpperCase() : character.toLowerCase()))
          .join('');
      })
    : getNodeLines(text.content)
  ).flatMap((line) => line.split(' ').filter(Boolean));

const toSeeds = (count: number) => Array.from({ length: count }, (_, seed) => seed);

it.each(Object.entries(FORMATS))('keeps every word of two writers once and in order, in %s', (_format, toText) => {
  for (const seed of toSeeds(1000)) {
    const roll = createDice(seed);
    const before = createText(roll);
    const writers = ['ann', 'bob'].map((name) => write(before, roll, name));
    const [ann, bob] = writers;
    const merged = getWords(mergeRichTexts(toText(before), toText(ann.lines), toText(bob.lines)) as JsonContent);
    const found = merged.map((word) => word.toLowerCase());

    const written = writers.map(({ lines }) => lines.flatMap(({ words }) => words));
    // Whether a word that either writer deleted is still there is left open.
    const isDeleted = (word: string) => writers.some(({ deleted }) => deleted.has(word));
    const all = new Set([...before.flatMap(({ words }) => words), ...written.flat()].map((word) => word.toLowerCase()));
    const expected = [...all].filter((word) => !isDeleted(word)).sort();
    // Words that the merge ran together without a blank would fail here too, as neither is found
    // under its own name.
    expect(found.filter((word) => !isDeleted(word)).sort(), `seed ${seed}`).toEqual(expected);
    expect(new Set(found).size, `seed ${seed}`).toBe(found.length);

    // After a move only the words themselves are checked, not their order or format.
    if (writers.some(({ hasMoved }) => hasMoved)) continue;
    for (const word of written.flat().filter(isBold)) {
      if (!isDeleted(word.toLowerCase())) expect(merged, `seed ${seed}`).toContain(word);
    }
    for (const words of written.map((each) => each.map((word) => word.toLowerCase()))) {
      // What the merge kept of a writer's words must stand in that writer's order, whatever lies
      // between them.
      const shared = found.filter((word) => words.includes(word));
      expect(shared, `seed ${seed}`).toEqual(words.filter((word) => found.includes(word)));
    }
  }
});

it('leaves two windows and the service with one text, in whatever order their edits cross', () => {
  type Text = JsonContent | RawContent;
  type Edit = { base: Text; edited: Text };
  // Lays the step from `base` to `edited` over a text that may have changed since.
  const apply = (text: Text, { base, edited }: Edit) => mergeRichTexts(base, edited, text) as Text;

  for (const seed of toSeeds(250)) {
    const roll = createDice(seed);
    const toText = Object.values(FORMATS)[seed % 3];
    const before = createText(roll);
    let stored: Text = toText(before);
    // A step waits in `outbox` until it is served, and in `unanswered` until its window has read
    // the answer.
    const windows = ['ann', 'bob'].map((name) => ({
      name,
      text: stored,
      outbox: [] as Edit[],
      unanswered: [] as Edit[],
      inbox: [] as (Text | 'answer')[],
    }));

    function edit(window: (typeof windows)[number], round: number) {
      const lines = write(toLines(window.text), roll, `${window.name}${round}x`).lines;
      const step = { base: window.text, edited: toText(lines) };
      window.text = step.edited;
      window.outbox.push(step);
      window.unanswered.push(step);
    }
    function serve(index: number) {
      const step = windows[index].outbox.shift();
      if (!step) return;
      stored = apply(stored, step);
      windows[index].inbox.push('answer');
      // The other window gets the whole text, not the step. Answers and texts share one inbox, so
      // their order tells which steps a text already holds.
      windows[1 - index].inbox.push(stored);
    }
    function receive({ inbox, unanswered }: (typeof windows)[number]) {
      const news = inbox.shift();
      if (news === 'answer') unanswered.shift();
      // The text from the service lacks the steps still unanswered, so they are laid over it
      // again, oldest first.
      return news && news !== 'answer' ? unanswered.reduce(apply, news) : undefined;
    }

    for (let round = 0; round < 40; round++) {
      const index = roll(2);
      const window = windows[index];
      // Edits happen in the first 12 rounds only. The later ones just serve and receive.
      const step = round < 12 ? roll(3) : 1 + roll(2);
      if (step === 0) edit(window, round);
      else if (step === 1) serve(index);
      else window.text = receive(window) ?? window.text;
    }
    // Serving comes first, because it still fills the inboxes that the next loop empties.
    for (const index of [0, 1, 0, 1, 0, 1, 0, 1, 0, 1, 0, 1]) serve(index);
    for (const window of windows) while (window.inbox.length > 0) window.text = receive(window) ?? window.text;
    for (const { text } of windows) expect(text, `seed ${seed}`).toEqual(stored);
  }
});

/** The lines of a text, as a writer finds them. */
function toLines(text: JsonContent | RawContent): Line[] {
  if ('blocks' in text) {
    const types = Object.fromEntries(Object.entries(BLOCK_TYPES).map(([type, name]) => [name, type]));
    return text.blocks.map((block) => ({
      key: block.key,
      type: types[block.type] as Line['type'],
      words: getWords({ blocks: [block], entityMap: {} }),
    }));
  }
  return text.content.flatMap(function read(node): Line[] {
    // The keys of the list and its items are dropped, since `toNodes` derives them again from the
    // line's key.
    if (node.type === 'bulletList' || node.type === 'listItem')
      return (node.content ?? []).flatMap(read).map((line) => ({ ...line, type: 'item' }));
    const words = getWords({ type: 'doc', content: [node] });
    return [{ key: node.attrs?.key ?? '', type: node.type as Line['type'], words }];
  });
}
