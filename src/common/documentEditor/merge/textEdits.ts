// A long text travels as its difference to the text that it was made from, as long as the service still has that one.

import { omit, sumBy } from 'es-toolkit';
import type { ElementUpdate } from '../../elements/elementActionTypes.ts';
import { RICH_TEXT_KEYS, type RichTextKey } from '../../elements/elementConstants.ts';
import type { ElementContent } from '../../elements/elementModel.ts';
import {
  type ContentDiff,
  createContentDiff,
  patchContentWithDiff,
} from '../../utils/editor/contentDiff/jsonDiffUtil.ts';
import { isTiptapContent } from '../getEditorType.ts';
import type { JsonContent } from '../jsonContent.ts';
import { toMergeable } from './mergeRichTexts.ts';
import type { TextOrigin } from './textOrigin.ts';

type Runs = TextOrigin['runs'];
/** Runs of the earlier text that stay as they are: the index of the first, and how many. */
type KeptRuns = [start: number, count: number];
type OriginEdit = Omit<TextOrigin, 'runs'> & { runs: (KeptRuns | Runs[number])[] };

type TextEdit = ContentDiff & { origin?: OriginEdit };
export type TextEdits = { [Key in RichTextKey]?: TextEdit };

/** In characters. For a shorter text, a difference saves less than it costs when one is refused. */
const MIN_LENGTH = 4000;

const getLength = (value: unknown) => JSON.stringify(value).length;

function withOrigin({ type, content }: JsonContent, origin: TextOrigin | undefined): JsonContent {
  return { type, content, ...(origin && { origin }) };
}

function createOriginEdit(before: Runs, { runs, ...origin }: TextOrigin): OriginEdit {
  const places = new Map(before.map((run, index) => [JSON.stringify(run), index]));
  const edit: OriginEdit['runs'] = [];
  for (const run of runs) {
    const place = places.get(JSON.stringify(run));
    const last = edit.at(-1);
    if (place === undefined) edit.push(run);
    else if (last?.length === 2 && last[0] + last[1] === place) last[1]++;
    else edit.push([place, 1]);
  }
  return { ...origin, runs: edit };
}

/** Nothing for a malformed one. Each earlier run stands at most once: a few bytes must not be able to multiply them. */
function readOriginEdit(before: Runs, { runs, ...origin }: OriginEdit): TextOrigin | undefined {
  if (!Array.isArray(runs) || !runs.every(Array.isArray)) return undefined;
  const kept = runs.filter((entry) => entry.length === 2);
  if (!kept.flat().every(Number.isInteger) || sumBy(kept, ([, count]) => Math.abs(count)) > before.length)
    return undefined;
  return {
    ...origin,
    runs: runs.flatMap((entry) => (entry.length === 2 ? before.slice(entry[0], entry[0] + entry[1]) : [entry])),
  };
}

function createTextEdit(edited: unknown, packedBase: ContentDiff & Pick<JsonContent, 'origin'>): TextEdit | undefined {
  const length = isTiptapContent(edited) ? getLength(edited) : 0;
  const patched = length < MIN_LENGTH ? undefined : patchContentWithDiff(edited, packedBase);
  if (!patched) return undefined;
  const base = withOrigin(patched, packedBase.origin);
  const { origin } = edited as JsonContent;
  const edit = {
    ...createContentDiff(base, edited as JsonContent),
    ...(origin && { origin: createOriginEdit(base.origin?.runs ?? [], origin) }),
  };
  return getLength(edit) < length / 2 ? edit : undefined;
}

/** The update with differences in the place of its long texts. An undo goes as it is: what it finds decides on it. */
export function withTextEdits<Update extends ElementUpdate>(update: Update): Update {
  const { changes, textBases = {}, expected } = update;
  const textEdits: TextEdits = {};
  for (const key of expected ? [] : RICH_TEXT_KEYS) {
    const edit = textBases[key] && createTextEdit(changes?.[key], textBases[key]);
    if (edit) textEdits[key] = edit;
  }
  const keys = Object.keys(textEdits) as RichTextKey[];
  if (keys.length === 0) return update;
  return { ...update, changes: omit(changes, keys), textBases: omit(textBases, keys), textEdits };
}

/** The texts to which the differences lead. Nothing when one of them was made to another text than the stored one. */
export function readTextEdits(edits: TextEdits, getStored: (key: RichTextKey) => unknown): ElementContent | undefined {
  const texts: ElementContent = {};
  for (const key of RICH_TEXT_KEYS) {
    const edit = edits[key];
    if (!edit) continue;
    const base = toMergeable(getStored(key), true, key);
    const patched = patchContentWithDiff(base, edit);
    const origin = edit.origin && readOriginEdit(base?.origin?.runs ?? [], edit.origin);
    if (!patched || (edit.origin && !origin)) return undefined;
    texts[key] = withOrigin(patched, origin);
  }
  return texts;
}
