import type { Node } from '@tiptap/pm/model';
import type { Transaction } from '@tiptap/pm/state';
import type { StepMap } from '@tiptap/pm/transform';
import { once, sumBy } from 'es-toolkit';
import type { JsonContent } from '#common/documentEditor/jsonContent.ts';
import { getNamedRuns } from '#common/documentEditor/merge/nameReplacements.ts';
import { type Line, toLines } from '#common/documentEditor/merge/textLines.ts';
import { type OriginRun, readOrigin, withOrigin } from '#common/documentEditor/merge/textOrigin.ts';
import { randomString } from '#common/uid/randomString.ts';

/** Characters of one block that were written in a row, by their positions in the document. */
type Stretch = { from: number; to: number; writing: string; start: number };

type TextBlock = { node: Node; from: number; to: number };

/** One entry for each position within a text block. */
export type ReadCharacters = (block: Node) => readonly string[] | undefined;

const WRITING_LENGTH = 8;

const countRuns = (runs: readonly OriginRun[]) => sumBy(runs, ([, , length]) => length);

function getTextBlocks(doc: Node): TextBlock[] {
  const blocks: TextBlock[] = [];
  doc.descendants((node, position) => {
    if (node.isTextblock) blocks.push({ node, from: position + 1, to: position + 1 + node.content.size });
    return !node.isTextblock;
  });
  return blocks;
}

function toStretches(blocks: readonly TextBlock[], runs: readonly OriginRun[]): Stretch[] {
  const stretches: Stretch[] = [];
  let [index, used] = [0, 0];
  for (const { from, to } of blocks) {
    for (let at = from; at < to; ) {
      const [writing, start, length] = runs[index];
      const end = Math.min(to, at + length - used);
      stretches.push({ from: at, to: end, writing, start: start + used });
      used += end - at;
      at = end;
      if (used === length) [index, used] = [index + 1, 0];
    }
  }
  return stretches;
}

/** What stood between the first two positions has given way to what reaches from the first to the third. */
type Range = { from: number; to: number; newTo: number };

/** What is left of the stretches when other characters take the place of those between two positions. */
function replaceRange(stretches: readonly Stretch[], { from, to, newTo }: Range): readonly Stretch[] {
  const left: Stretch[] = [];
  for (const stretch of stretches) {
    if (stretch.to <= from) {
      left.push(stretch);
      continue;
    }
    if (stretch.from < from) left.push({ ...stretch, to: from });
    const cut = Math.max(to - stretch.from, 0);
    const shift = newTo - to;
    if (stretch.to > to)
      left.push({ ...stretch, from: stretch.from + cut + shift, to: stretch.to + shift, start: stretch.start + cut });
  }
  return left;
}

function followSteps(stretches: readonly Stretch[], steps: readonly StepMap[]) {
  const ranges: Range[] = [];
  for (const step of steps) {
    // The ranges before it have shifted the positions already.
    step.forEach((oldFrom, oldTo, from, newTo) => {
      const to = from + oldTo - oldFrom;
      const last = ranges.at(-1);
      // What is typed in a row is one change.
      if (last && from >= last.from && to <= last.newTo) last.newTo += newTo - to;
      else ranges.push({ from, to, newTo });
    });
  }
  return ranges.reduce(replaceRange, stretches);
}

/** The stretches of each block. */
function groupByBlock(blocks: readonly TextBlock[], stretches: readonly Stretch[]) {
  let index = 0;
  return new Map(
    blocks.map(({ node, to }) => {
      const first = index;
      while (index < stretches.length && stretches[index].from < to) index++;
      return [node, stretches.slice(first, index)];
    }),
  );
}

/** A text whose characters have all been traced. */
type KnownText = { root: string; lines: Line[]; runs: OriginRun[]; blocks: TextBlock[]; stretches: Stretch[] };

/** Follows the editor's own steps, so that a text can say of each character whether it was there or was written here. */
export function createOriginTracker() {
  const writing = randomString(WRITING_LENGTH);
  let writtenCount = 0;
  let savedCount = 0;
  let known: KnownText | undefined;
  /** The steps since the known text. */
  let steps: StepMap[] = [];
  const knownSteps = new WeakSet<StepMap>();
  let reached: Node | undefined;

  function know({ doc, mapping }: Transaction, text: Pick<KnownText, 'root' | 'lines' | 'runs'>) {
    const blocks = getTextBlocks(doc);
    known = { ...text, blocks, stretches: toStretches(blocks, text.runs) };
    steps = [];
    reached = doc;
    // The transaction's own steps are known already, though it may be dispatched only later.
    for (const step of mapping.maps) knownSteps.add(step);
  }

  /** The steps from the known text to that of the transaction. */
  function listSteps({ docs, doc, mapping }: Transaction): StepMap[] | undefined {
    if (!reached || (doc !== reached && !docs.includes(reached))) return undefined;
    return [...steps, ...mapping.maps.filter((step) => !knownSteps.has(step))];
  }

  /** Finds the characters of a block that a command has taken out and put in again. */
  function createReplacedFinder({ blocks, stretches }: KnownText, since: readonly StepMap[]) {
    const oldBlocks = new Map(blocks.map(({ node }) => [node.attrs.key, node]));
    const groups = groupByBlock(blocks, stretches);
    return ({ attrs, content }: Node) => {
      const old = attrs.key && oldBlocks.get(attrs.key);
      const group = old?.content.eq(content) ? groups.get(old) : undefined;
      return group && followSteps(group, since).length === 0 ? group : undefined;
    };
  }

  /** Whether words may have been replaced. Most saves only add something, or only take it away. */
  function hasReplaced(before: readonly OriginRun[], after: readonly OriginRun[]) {
    const newCount = writtenCount - savedCount;
    savedCount = writtenCount;
    return newCount > 0 && countRuns(before) + newCount > countRuns(after);
  }

  function listRuns(doc: Node, known: KnownText, since: readonly StepMap[]): OriginRun[] {
    const runs: OriginRun[] = [];
    function add(id: string, start: number, length: number) {
      const last = runs.at(-1);
      if (last?.[0] === id && last[1] + last[2] === start) last[2] += length;
      else if (length > 0) runs.push([id, start, length]);
    }
    function addNew(length: number) {
      add(writing, writtenCount, length);
      writtenCount += length;
    }
    const getReplacedFinder = once(() => createReplacedFinder(known, since));
    const blocks = getTextBlocks(doc);
    const groups = groupByBlock(blocks, followSteps(known.stretches, since));

    for (const { node, from, to } of blocks) {
      const left = groups.get(node) ?? [];
      const replaced = left.length === 0 && to > from ? getReplacedFinder()(node) : undefined;
      let at = from;
      for (const stretch of replaced ?? left) {
        if (!replaced) addNew(stretch.from - at);
        add(stretch.writing, stretch.start, stretch.to - stretch.from);
        at = stretch.to;
      }
      if (!replaced) addNew(to - at);
    }
    return runs;
  }

  return {
    /** Begins anew, with a document that is now a text from elsewhere. */
    start(tr: Transaction, text: Pick<JsonContent, 'origin'>) {
      const lines = toLines(tr.doc.toJSON().content);
      const { root, runs } = readOrigin(text, lines);
      know(tr, { root, lines, runs });
    },
    note({ doc, mapping }: Transaction) {
      for (const step of mapping.maps) if (!knownSteps.has(step)) steps.push(step);
      reached = doc;
    },
    /** Completes the transaction's document, as it is stored. */
    trace(tr: Transaction, content: JsonContent): JsonContent {
      const since = listSteps(tr);
      if (!known || !since) return content;
      const { root } = known;
      const text = { root, lines: toLines(content.content), runs: listRuns(tr.doc, known, since) };
      if (hasReplaced(known.runs, text.runs)) text.runs = getNamedRuns(known, text);
      know(tr, text);
      return withOrigin(content, root, text.runs);
    },
    /** Tells the characters of the document, and of the one that is to take its place, by where they come from. */
    createCharacterReader(tr: Transaction, after: Node, text: Pick<JsonContent, 'origin'>): ReadCharacters | undefined {
      const { root, runs } = readOrigin(text, toLines(after.toJSON().content));
      if (root !== known?.root) return undefined;
      const blocks = getTextBlocks(after);
      const fresh = groupByBlock(blocks, toStretches(blocks, runs));
      let own = new Map<Node, Stretch[]>();

      return (block) => {
        // The transaction may have split and joined blocks since.
        if (!fresh.has(block) && !own.has(block))
          own = groupByBlock(getTextBlocks(tr.doc), followSteps(known?.stretches ?? [], listSteps(tr) ?? []));
        const stretches = fresh.get(block) ?? own.get(block) ?? [];
        const characters = stretches.flatMap(({ writing, start, from, to }) =>
          Array.from({ length: to - from }, (_, offset) => `${writing} ${start + offset}`),
        );
        return characters.length === block.content.size ? characters : undefined;
      };
    },
  };
}
