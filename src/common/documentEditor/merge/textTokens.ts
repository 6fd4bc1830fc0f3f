import type { JsonNode } from '../jsonContent.ts';
import type { PathNode } from './textLines.ts';
import { countCharacters, type TracedLine } from './textOrigin.ts';

/**
 * A stretch of a line in which nobody has changed anything but all of it, named by its first character. Or the end of a
 * line, which has its path. `at` is its place in its text, if it stands there.
 */
export type Token = { id?: number; node?: JsonNode; path?: PathNode[]; at?: number };

export const isEnd = ({ node }: Pick<Token, 'node'>) => !node;

/** Calls back for each stretch of a node whose characters were written in a row. */
function eachRun(
  { content, ids }: TracedLine,
  call: (node: JsonNode, offset: number, from: number, to: number) => void,
) {
  let offset = 0;
  for (const node of content) {
    const end = offset + countCharacters(node);
    let from = offset;
    for (let to = offset + 1; to <= end; to++) {
      if (to < end && ids[to] === ids[to - 1] + 1) continue;
      call(node, offset, from, to);
      from = to;
    }
    offset = end;
  }
}

/** Cuts all the texts at the same characters: wherever a stretch begins or ends in one of them. */
export function tokenize(texts: readonly (readonly TracedLine[])[]): Token[][] {
  const cuts = new Set<number>();
  for (const line of texts.flat())
    eachRun(line, (_node, _offset, from, to) => cuts.add(line.ids[from]).add(line.ids[to - 1] + 1));

  return texts.map((lines) => {
    const tokens: Token[] = [];
    for (const line of lines) {
      eachRun(line, (node, offset, from, to) => {
        let start = from;
        for (let end = from + 1; end <= to; end++) {
          if (end < to && !cuts.has(line.ids[end])) continue;
          const text = node.text?.slice(start - offset, end - offset);
          tokens.push({ id: line.ids[start], node: text === undefined ? node : { ...node, text }, at: tokens.length });
          start = end;
        }
      });
      tokens.push({ path: line.path, at: tokens.length });
    }
    return tokens;
  });
}
