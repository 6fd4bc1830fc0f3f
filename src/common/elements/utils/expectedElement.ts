// The sender of a change says what it believes to find, because others may have been there in the meantime.
import { isEqual } from 'es-toolkit';
import { toTiptapContent } from '../../documentEditor/conversion/toTiptapContent.ts';
import { getEditorType, isRawContent } from '../../documentEditor/getEditorType.ts';
import { getDrawing, readPaths } from '../../drawings/drawingModel.ts';
import type { Reaction } from '../../reactions/reactionModel.ts';
import { getElementTexts } from '../../search/searchableTexts.ts';
import { getTableContent } from '../../table/tableCellDataPropertyUtils.ts';
import { rawFromText } from '../../utils/editor/rawUtils.ts';
import { getFieldRules, type KeyWith } from '../contentFields.ts';
import type { ContentKey, ElementContent, ElementLocation, MaybeElement } from '../elementModel.ts';
import { EditorType } from '../elementTypes.ts';
import { getContentField, getContentKeys, getFile, getImage, getLocation, getUrl } from './elementPropertyUtils.ts';
import { isColorSwatch } from './elementTypeUtils.ts';

/** Whether the element is at the place. Scores do not count: a list gets fresh ones without anything having moved. */
export function isAt(element: MaybeElement, expected: ElementLocation | undefined) {
  const toPlace = (location?: ElementLocation) =>
    location && [location.parentId, location.section, location.position?.x, location.position?.y];
  return isEqual(toPlace(getLocation(element)), toPlace(expected));
}

/** Compares values as they are sent: an editor's text has undefined fields that the stored one may have lost. */
export const isSameValue = (a: unknown, b: unknown) =>
  a === b || isEqual(JSON.parse(JSON.stringify(a ?? null)), JSON.parse(JSON.stringify(b ?? null)));

/** The fields that such changes depend on and do not bring themselves, as they stand in the element. */
export function getCompanions(element: MaybeElement, changes: ElementContent): ElementContent {
  const keys = getContentKeys(changes).flatMap((key) => getFieldRules(key)?.goesWith ?? []);
  const absent = keys.filter((key) => !(key in changes));
  return Object.fromEntries(absent.map((key) => [key, getContentField(element, key) ?? null]));
}

/** Whether the element still has the expected value. Where none is expected, any will do. */
export function isAsExpected(element: MaybeElement, expected: ElementContent, key: ContentKey): boolean {
  const companion = getFieldRules(key)?.goesWith;
  if (companion && !isAsExpected(element, expected, companion)) return false;
  // A picture is still the same one when it has got its smaller copies and its colours.
  const size = expected.image?.original ? 'original' : 'regular';
  if (key === 'image' && expected.image?.[size]) return getImage(element)?.[size] === expected.image[size];
  // The picture of a link's preview has no original. It comes by itself, and is in nobody's way.
  if (key === 'image' && expected.image === null) return !getImage(element)?.original;
  return expected[key] === undefined || isSameValue(getContentField(element, key), expected[key]);
}

/** Gives a text the format of the edited one, for a merge: before the first edit there may be a plain text, or none. */
export function withFormatOf(edited: unknown, text: unknown) {
  if (getEditorType(edited) === EditorType.None || (typeof text !== 'string' && text != null)) return text;
  return isRawContent(edited) ? rawFromText(text ?? '') : toTiptapContent(text ?? '');
}

/** A damaged text or table must not keep anybody from deleting its element. */
function unlessDamaged<Item>(read: () => Item[]): Item[] {
  try {
    return read();
  } catch {
    return [];
  }
}

/** Without the time, which the service sets. */
export const toReactionName = ({ userId, emojiCode }: Reaction) => userId + emojiCode;

const asItStands = (key: ContentKey) => (element: MaybeElement) => {
  const value = getContentField<object>(element, key);
  return value && Object.keys(value).length !== 0 && JSON.stringify(value);
};

/** Words are found by `getElementTexts` in each type that shows them. In any other type they count as lost. */
const asSearched = () => undefined;

/** What people have put into each field. */
const WORK_READERS: Record<KeyWith<'holds', 'RICH_TEXT' | 'WORDS' | 'WORK'>, (element: MaybeElement) => unknown> = {
  textContent: asSearched,
  caption: asSearched,
  title: asSearched,
  lineLabel: asSearched,
  tableContent: (element) =>
    getTableContent(element)
      ?.data.flat()
      .map(({ value }) => value),
  drawing: (element) => readPaths(getDrawing(element)?.paths).map(({ id }) => id),
  url: getUrl,
  image: (element) => getImage(element)?.original,
  file: (element) => getFile(element)?.url,
  isComplete: (element) => getContentField(element, 'isComplete') && 'done',
  reactions: (element) => getContentField<Reaction[]>(element, 'reactions')?.map(toReactionName),
  // A swatch is there for its colour. Anything else is only painted in it.
  color: (element) => isColorSwatch(element) && asItStands('color')(element),
  assignments: asItStands('assignments'),
  dueDate: asItStands('dueDate'),
  welcomeMessage: asItStands('welcomeMessage'),
};

/**
 * What would be lost with the element: people's words, files, strokes and ticks. Its looks are none of it, nor is what the
 * service adds by itself.
 */
export const getWork = (element: MaybeElement): string[] =>
  [
    ...unlessDamaged(() => (element ? getElementTexts(element) : [])),
    ...Object.values(WORK_READERS).flatMap((read) => unlessDamaged(() => [read(element)].flat())),
    // What is stored as an address can be anything, too.
  ].filter((work): work is string => typeof work === 'string' && work !== '');
