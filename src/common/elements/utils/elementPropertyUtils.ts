// Every accessor reads persistent and plain records alike and answers undefined for what is missing.
// Nested values come back plain, keep their identity while they are unchanged, and must not be changed in place.

import { compact } from 'es-toolkit';
import { readField, toPlainValue } from '../../utils/immutableHelper.ts';
import type {
  ContentFields,
  ContentKey,
  ElementAcl,
  ElementContent,
  ElementId,
  ElementLocation,
  ElementMeta,
  ElementPosition,
  MaybeElement,
} from '../elementModel.ts';
import type { ElementType } from '../elementTypes.ts';
import { MAX_SCORE } from '../listOrderScores/scoreCalculator.ts';

/**
 * `_id` is a fallback for when `id` is null or undefined, so records that use either name can be
 * mixed.
 */
export const getElementId = (element: MaybeElement) =>
  (readField(element, 'id') ?? readField(element, '_id')) as ElementId | undefined;

/**
 * Elements without an id are dropped, so the result can be shorter than the input and its indexes
 * need not line up with it.
 */
export const getElementIds = (elements: Iterable<MaybeElement>) => compact([...elements].map(getElementId));

/** A bare type text is answered as it is. */
export const getElementType = (element: MaybeElement | string) =>
  (typeof element === 'string' ? element : readField(element, 'elementType')) as ElementType | undefined;

export const getAcl = (element: MaybeElement) => toPlainValue(readField(element, 'acl')) as ElementAcl | undefined;

/**
 * Reads through the location without making all of it plain. Ids and sections are returned just as
 * they are stored.
 */
const readLocation = (element: MaybeElement, key: keyof ElementLocation) =>
  readField(readField(element, 'location'), key);

/**
 * Builds the accessors for numeric position fields. Each one reads a single key and needs no plain
 * copy of the position.
 */
const positionNumber = (key: keyof ElementPosition) => (element: MaybeElement) => {
  const value = readField(readLocation(element, 'position'), key);
  // Text or null in a numeric field becomes undefined, so callers can choose a fallback with `??`.
  // Zero is a real value and is kept.
  return typeof value === 'number' ? value : undefined;
};

export const getLocation = (element: MaybeElement) =>
  toPlainValue(readField(element, 'location')) as ElementLocation | undefined;
export const getParentId = (element: MaybeElement) => readLocation(element, 'parentId') as ElementId | undefined;
export const getSection = (element: MaybeElement) =>
  readLocation(element, 'section') as ElementLocation['section'] | undefined;
export const getPosition = (element: MaybeElement) =>
  toPlainValue(readLocation(element, 'position')) as ElementPosition | undefined;
export const getXPosition = positionNumber('x');
export const getYPosition = positionNumber('y');
export const getOrder = positionNumber('index');

/**
 * The score as stored, without limits. It stays private to this module so that other code reads
 * the limited one from getScore.
 */
const getStoredScore = positionNumber('score');
/**
 * Limits the score to the range from -MAX_SCORE to MAX_SCORE: a stored MAX_SCORE + 5 reads as
 * MAX_SCORE. A missing score stays undefined instead of becoming 0, so a caller can still tell the
 * two apart.
 */
export function getScore(element: MaybeElement) {
  const score = getStoredScore(element);
  return score === undefined ? undefined : Math.max(-MAX_SCORE, Math.min(MAX_SCORE, score));
}

/**
 * The type follows from the key, but nothing checks the value at run time. Unlike getMeta, these
 * accessors do not convert what they read.
 */
const metaField =
  <Key extends keyof ElementMeta>(key: Key) =>
  (element: MaybeElement) =>
    readField(readField(element, 'meta'), key) as ElementMeta[Key];

export const getMeta = (element: MaybeElement) => toPlainValue(readField(element, 'meta')) as ElementMeta | undefined;
export const getCreator = metaField('creator');
export const getCreatedTime = metaField('createdTime');
export const getModifiedBy = metaField('modifiedBy');
export const getModifiedTime = metaField('modifiedTime');
export const getVersionId = metaField('versionId');
export const getRootBoardType = metaField('rootBoardType');
export const getCreationPlatform = metaField('platform');

export const getContent = (element: MaybeElement) =>
  toPlainValue(readField(element, 'content')) as ElementContent | undefined;

/**
 * The default covers undefined only, so null must not be passed: Object.keys throws on it.
 */
export const getContentKeys = (content: ElementContent = {}) => Object.keys(content) as ContentKey[];

/** Reads a field that belongs to one element type, whose folder gives it its type. */
export const getContentField = <Value = unknown>(element: MaybeElement, key: ContentKey) =>
  toPlainValue(readField(readField(element, 'content'), key)) as Value | null | undefined;

/**
 * Ties each key to its type in ContentFields, so the accessors below need no type argument. The
 * type is a promise of the model and not a check: a null that was stored comes back as null, and a
 * value of another type comes back unchanged.
 */
const contentField =
  <Key extends keyof ContentFields>(key: Key) =>
  (element: MaybeElement) =>
    getContentField<ContentFields[Key]>(element, key);

/** In characters. No window lets anybody write so much, and one of a million would keep its readers from the board. */
const MAX_TITLE_LENGTH = 10_000;

/**
 * Can be of any length, so it is not exported; getTitle is the way to read a title.
 */
const getWholeTitle = contentField('title');

export function getTitle(element: MaybeElement) {
  const title = getWholeTitle(element);
  // The limit itself still fits: 10,000 characters pass whole, while 10,003 lose the last three.
  // The type test is needed because a stored value may be missing or not text; such a value is
  // returned as it is.
  return typeof title === 'string' && title.length > MAX_TITLE_LENGTH ? title.slice(0, MAX_TITLE_LENGTH) : title;
}

export const getTextContent = contentField('textContent');
export const getCaption = contentField('caption');
export const getShowCaption = contentField('showCaption');
export const getShowTitle = contentField('showTitle');
export const getShowMedia = contentField('showMedia');
export const getDisplayMode = contentField('displayMode');
export const getWidth = contentField('width');
export const getCollapsed = contentField('collapsed');
export const getColor = contentField('color');
export const getSecondaryColor = contentField('secondaryColor');
export const getBackground = contentField('background');
export const getIcon = contentField('icon');
export const getImage = contentField('image');
export const getFile = contentField('file');
export const getMedia = contentField('media');
export const getMediaType = contentField('mediaType');
export const getUrl = contentField('url');
export const getLinkTo = contentField('linkTo');
export const getHasClones = contentField('hasClones');
export const getThreadId = contentField('threadId');
export const getCanvasOrigin = contentField('canvasOrigin');
export const getDefaultColorPalette = contentField('defaultColorPalette');
export const getInboxState = contentField('inbox');
export const getShowWelcomeMessage = contentField('showWelcomeMessage');
export const getWelcomeMessage = contentField('welcomeMessage');
export const getWelcomeMessageModifierId = contentField('welcomeMessageModifierId');
export const getLineStart = contentField('start');
export const getLineEnd = contentField('end');

/**
 * Answers a real boolean even when the field is missing or null. The canvas sorter turns the
 * answer into 0 or 1 and subtracts.
 */
export const isLocked = (element: MaybeElement) => Boolean(getContentField(element, 'locked'));

/** Whether the element's block content stays in the block editor, whoever edits it. */
export const isElementConversionPostponed = (element: MaybeElement) =>
  Boolean(getContentField(element, 'conversionPostponed'));

/** The board of an alias or the original of a clone; for every other element its own id. */
export const getLinkedElementId = (element: MaybeElement) => getLinkTo(element) ?? getElementId(element);
