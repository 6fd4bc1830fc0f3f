import type { JsonNode } from '#common/documentEditor/jsonContent.ts';
import { matchFolded } from '#common/utils/foldText.ts';
import { findWebAndMailAddresses } from '#common/validation/webAddresses.ts';
import {
  AUTOLINK_EXCLUDED_MARKS,
  getAutolinkAttributes,
  getSearchMarkAttributes,
  HOLE,
  type Markup,
} from '../textMarkup.ts';
import { escapeHtml, toHtml } from './markupHtml.ts';

/** Something drawn around a range of text that is not stored with it. The range is in the editor's positions. */
type TextDecoration = { from: number; to: number; markup: Markup };

export const getInlineSize = (node: JsonNode) => node.text?.length ?? 1;

/** The stretches of neighbouring text nodes that pass the test. */
function getTextRuns(nodes: JsonNode[], start: number, isIncluded: (node: JsonNode) => boolean) {
  const runs: { from: number; text: string }[] = [];
  let position = start;
  for (const node of nodes) {
    const run = runs.at(-1);
    if (node.text && isIncluded(node)) {
      if (run && run.from + run.text.length === position) run.text += node.text;
      else runs.push({ from: position, text: node.text });
    }
    position += getInlineSize(node);
  }
  return runs;
}

const canBeAutolinked = ({ marks }: JsonNode) => !marks?.some(({ type }) => AUTOLINK_EXCLUDED_MARKS.includes(type));

export const findAutolinks = (nodes: JsonNode[], start: number): TextDecoration[] =>
  getTextRuns(nodes, start, canBeAutolinked).flatMap((run) =>
    findWebAndMailAddresses(run.text).map(({ 0: text, index }) => {
      const from = run.from + index;
      return { from, to: from + text.length, markup: ['a', getAutolinkAttributes(text), HOLE] };
    }),
  );

export const findSearchMarks = (nodes: JsonNode[], start: number, pattern: RegExp): TextDecoration[] =>
  getTextRuns(nodes, start, () => true).flatMap((run) =>
    matchFolded(run.text, pattern).map(({ 0: text, index }) => {
      const from = run.from + index;
      const to = from + text.length;
      return { from, to, markup: ['span', getSearchMarkAttributes(from, to), HOLE] };
    }),
  );

/** The text of one node, cut wherever a decoration begins or ends. Later decorations go around earlier ones. */
export function renderDecoratedText(text: string, start: number, decorations: TextDecoration[]): string {
  if (!decorations.length) return escapeHtml(text);
  const end = start + text.length;
  const innerEdges = decorations.flatMap(({ from, to }) => [from, to]).filter((edge) => edge > start && edge < end);
  const edges = [...new Set([start, ...innerEdges])].sort((a, b) => a - b);

  return edges
    .map((edge, index) =>
      decorations
        .filter(({ from, to }) => from <= edge && edge < to)
        .reduce(
          (html, { markup }) => toHtml(markup, html),
          escapeHtml(text.slice(edge - start, (edges[index + 1] ?? end) - start)),
        ),
    )
    .join('');
}
