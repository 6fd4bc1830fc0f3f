import type { QVElement } from '#common/elements/elementModel.ts';
import { buildElement } from '#common/elements/testing/elementBuilder.ts';
import { loadElements } from '../element/actions/elementLoadActions.ts';

/** The action that loads these elements, each filled in by `buildElement`. */
export const loadTestElements = (...elements: Partial<QVElement>[]) =>
  loadElements(Object.fromEntries(elements.map(buildElement).map((element) => [element.id, element])));
