import { type JsonContent, type JsonNode, JsonNodeType } from '#common/documentEditor/jsonContent.ts';
import { toLines } from '#common/documentEditor/merge/textLines.ts';
import { type OriginRun, readOrigin, withOrigin } from '#common/documentEditor/merge/textOrigin.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getTextContent } from '#common/elements/utils/elementPropertyUtils.ts';

const EMPTY: JsonContent = { type: JsonNodeType.doc, content: [] };

const getContent = (note: ImQVElement | undefined) => (getTextContent(note) ?? EMPTY) as JsonContent;

const getBlockText = ({ content = [] }: JsonNode) => content.map(({ text }) => text).join('');

export const getText = (note: ImQVElement | undefined) => getContent(note).content.map(getBlockText).join('\n');

/** The runs with some characters written between them. */
function insertRun(runs: readonly OriginRun[], run: OriginRun, place: number): OriginRun[] {
  const inserted: OriginRun[] = [];
  let at = 0;
  for (const [writing, start, length] of runs) {
    const cut = Math.min(Math.max(place - at, 0), length);
    if (cut > 0) inserted.push([writing, start, cut]);
    if (place >= at && place < at + length) inserted.push(run);
    if (cut < length) inserted.push([writing, start + cut, length - cut]);
    at += length;
  }
  return place >= at ? [...inserted, run] : inserted;
}

type Insertion = { words: string; place: number; writing: string };

/** The note's text with the words in it, as the editor would save it: each character says where it comes from. */
export function insertWords(note: ImQVElement | undefined, { words, place, writing }: Insertion) {
  const content = getContent(note);
  const { root, runs } = readOrigin(content, toLines(content.content));
  const texts = content.content.map(getBlockText);
  let [index, at] = [0, place];
  while (index < texts.length - 1 && at > texts[index].length) at -= texts[index++].length + 1;
  const text = texts[index].slice(0, at) + words + texts[index].slice(at);
  const block = { ...content.content[index], content: [{ type: JsonNodeType.text, text }] };
  const edited = { ...content, content: content.content.with(index, block) };
  return withOrigin(edited, root, insertRun(runs, [writing, 0, words.length], place - index));
}
