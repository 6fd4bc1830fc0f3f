import type { Map as ImMap } from 'immutable';
import type { BoardSection } from '../../boards/boardConstants.ts';
import type { ElementId, ElementLike, MaybeElement } from '../elementModel.ts';
import {
  getCreatedTime,
  getElementId,
  getModifiedTime,
  getOrder,
  getScore,
  getSection,
  getXPosition,
  getYPosition,
  isLocked,
} from './elementPropertyUtils.ts';

export type ElementComparator = (a: MaybeElement, b: MaybeElement) => number;

/** Elements changed by one gesture get times this close together, which say nothing about their order. */
const SAME_MOMENT_MS = 2;

const rising =
  (getValue: (element: MaybeElement) => number | undefined): ElementComparator =>
  (a, b) =>
    (getValue(a) ?? 0) - (getValue(b) ?? 0);

const sortByX = rising(getXPosition);
const sortByY = rising(getYPosition);
const sortByScore = rising(getScore);

const sortById: ElementComparator = (a, b) => {
  const idA = getElementId(a) ?? '';
  const idB = getElementId(b) ?? '';
  return Number(idA > idB) - Number(idA < idB);
};

export const sortByOrderProperty = rising(getOrder);
/** Two people who insert at one place at once get equal scores; the id makes everybody see the same order. */
export const sortByScoreProperty: ElementComparator = (a, b) => sortByScore(a, b) || sortById(a, b);
export const sortByModified = rising(getModifiedTime);
export const sortByCreated = rising(getCreatedTime);
export const sortByCreatedDesc: ElementComparator = (a, b) => sortByCreated(b, a);
export const sortBy2dPosition: ElementComparator = (a, b) => sortByY(a, b) || sortByX(a, b);

const sortLockedFirst: ElementComparator = (a, b) => Number(isLocked(b)) - Number(isLocked(a));

const sortByModifiedMoment: ElementComparator = (a, b) => {
  const difference = sortByModified(a, b);
  return Math.abs(difference) > SAME_MOMENT_MS ? difference : 0;
};

/** The stacking order of a canvas, back to front. */
export const canvasElementSorter: ElementComparator = (a, b) =>
  sortLockedFirst(a, b) ||
  sortByScore(a, b) ||
  sortByModifiedMoment(a, b) ||
  sortByOrderProperty(a, b) ||
  sortBy2dPosition(a, b) ||
  sortById(a, b);

export const filterAndSortElementsInSection = <Element extends ElementLike>({
  elements,
  section,
  sortFn = sortByScoreProperty,
}: {
  elements: ImMap<ElementId, Element>;
  section: BoardSection;
  sortFn?: ElementComparator;
}) =>
  elements
    .valueSeq()
    .filter((element) => getSection(element) === section)
    .sort(sortFn);
