import { compact } from 'es-toolkit';
import type { ElementLike } from '../elements/elementModel.ts';
import { isElementOnCanvas } from '../elements/utils/elementLocationUtils.ts';
import { getElementId, getLineEnd, getLineStart } from '../elements/utils/elementPropertyUtils.ts';
import { isLine } from '../elements/utils/elementTypeUtils.ts';

type Ids = Pick<ReadonlySet<string>, 'has'>;

const getAttachedIds = (element: ElementLike) =>
  isLine(element) ? compact([getLineStart(element)?.elementId, getLineEnd(element)?.elementId]) : [];

/** How many ends of a canvas line, itself not among the ids, are attached to one of them. */
const countEndsAt = (ids: Ids, element: ElementLike) =>
  isLine(element) && isElementOnCanvas(element) && !ids.has(getElementId(element) ?? '')
    ? getAttachedIds(element).filter((id) => ids.has(id)).length
    : 0;

export const doesElementConnectTo = (ids: Ids, element: ElementLike) => countEndsAt(ids, element) > 0;

export const doesElementConnectTwoElements = (ids: Ids, element: ElementLike) => countEndsAt(ids, element) === 2;

export const getConnectedElements = <Element extends ElementLike>(elements: Iterable<Element>, ids: Ids) =>
  [...elements].filter((element) => doesElementConnectTo(ids, element));

/** The ids at the ends of the lines among the elements; an id may come twice. */
export const getConnectingElementIds = (elements: readonly ElementLike[]) => elements.flatMap(getAttachedIds);
