/*
 * Reduces elements to the ids, type, place and link that tie them to one another, and indexes
 * these summaries by id.
 */
import type { BoardSection } from '../../boards/boardConstants.ts';
import type { ElementId, ElementLike } from '../elementModel.ts';
import type { ElementType } from '../elementTypes.ts';
import { getElementId, getElementType, getLinkTo, getParentId, getSection } from './elementPropertyUtils.ts';

/** What the element graph needs to know of an element. */
export type QVElementSummary = {
  _id: ElementId;
  elementType: ElementType | undefined;
  location: { section: BoardSection | null; parentId: ElementId | null };
  content?: { linkTo: ElementId };
};

/**
 * A missing section or parent becomes null, while `content` is left out entirely when there is no
 * link.
 */
export function convertQVElementToQVElementSummary(element: ElementLike): QVElementSummary {
  const linkTo = getLinkTo(element);
  return {
    _id: getElementId(element) ?? 'unknown',
    elementType: getElementType(element),
    location: { section: getSection(element) ?? null, parentId: getParentId(element) ?? null },
    ...(linkTo && { content: { linkTo } }),
  };
}

/**
 * For a repeated id the last summary wins; elements without an id all share the key 'unknown'.
 */
export const createQVElementSummaryMap = (elements: Iterable<ElementLike>) =>
  new Map(Array.from(elements, convertQVElementToQVElementSummary).map((summary) => [summary._id, summary]));
