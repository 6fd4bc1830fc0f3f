import { BoardSection } from '#common/boards/boardConstants.ts';
import { RICH_TEXT_KEYS } from '#common/elements/elementConstants.ts';
import type { ElementContent } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { MAX_SCORE } from '#common/elements/listOrderScores/scoreCalculator.ts';
import { isElementId, isIdFromFuture } from '#common/uid/idValidator.ts';
import { badRequest, clocksApart } from '../../http/refusals.ts';
import {
  anyFields,
  contentText,
  lenient,
  listOf,
  number,
  oneOf,
  optional,
  type Parser,
  record,
  shortText,
  text,
  time,
} from '../../parsers.ts';
import { parseAddress, parseImage } from '../media/imageParser.ts';
import { requireReadableText } from './richTextParser.ts';

const PLACEHOLDER_TYPES: ElementType[] = [ElementType.SKELETON_ELEMENT_TYPE, ElementType.UNKNOWN_ELEMENT_TYPE];

export const parseElementType = oneOf(Object.values(ElementType).filter((type) => !PLACEHOLDER_TYPES.includes(type)));

export function requireElementId(id: string) {
  if (!isElementId(id)) throw isIdFromFuture(id) ? clocksApart() : badRequest('That is no element id.');
}

const coordinate = optional((value) => (typeof value === 'string' ? shortText(value) : number(value)));

/** A step beyond the highest that counts is possible, but no real one leads much further. */
export function parseScore(value: unknown) {
  const score = number(value);
  if (Math.abs(score) > 2 * MAX_SCORE) throw badRequest('The element has no place in any order.');
  return score;
}

export const parseLocation = record({
  parentId: text,
  section: oneOf(Object.values(BoardSection).filter((section) => section !== BoardSection.DELETED)),
  position: optional(
    record({
      x: coordinate,
      y: coordinate,
      score: optional(parseScore),
      index: optional(number),
      addedDate: optional(time),
    }),
  ),
});

const point = record({ x: optional(number), y: optional(number) });
const edge = optional(record({ x: optional(number), y: optional(number), pin: optional(point) }));

const table = record({
  data: optional(listOf(listOf(optional(anyFields)))),
  colWidthsGU: optional(listOf(number)),
  lineIds: optional(record({ row: optional(listOf(text)), col: optional(listOf(text)) })),
});

const parseShapes = record({
  linkTo: optional(text),
  title: optional(contentText),
  url: optional(contentText),
  width: optional(number),
  image: optional(parseImage),
  originalImage: optional(parseImage),
  favicon: (value) => (typeof value === 'string' ? parseAddress(value) : undefined),
  file: optional(anyFields),
  link: optional(anyFields),
  media: optional(anyFields),
  tableContent: optional(table),
  reactions: optional(listOf(anyFields)),
  assignments: optional(listOf(anyFields)),
  defaultColorPalette: optional(listOf(text)),
  start: edge,
  end: edge,
  control: optional(point),
  canvasOrigin: optional(point),
  drawing: optional(record({ paths: optional(listOf(anyFields)) })),
  uploadId: optional(shortText),
});

/**
 * Content is kept whole, with keys that nobody here knows. Those that every window reads must have their shape: one damaged
 * element would keep people from copying or undoing what is around it.
 */
export const parseContent: Parser<ElementContent> = (value) => {
  const content = anyFields(value ?? {});
  parseShapes(content);
  for (const key of RICH_TEXT_KEYS) requireReadableText(content[key]);
  return content;
};

export const parseVersionStamp = lenient(record({ versionId: lenient(text), modifiedVersionId: lenient(text) }));

/** What an edit expects to find: an undo or redo, or one that brings more than its user has touched. No other says so. */
export const parseExpected = optional(
  record({
    changes: optional(parseContent),
    location: optional(parseLocation),
    elementType: optional(parseElementType),
  }),
);
