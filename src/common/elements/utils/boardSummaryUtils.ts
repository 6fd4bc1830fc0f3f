import { isTemplateCustomBoard } from '../../templates/templateUtil.ts';
import type { ElementLike } from '../elementModel.ts';
import { getColor, getElementId, getTitle } from './elementPropertyUtils.ts';
import { isBoard } from './elementTypeUtils.ts';

/** What lists and search need of a board without loading it. */
export type BoardSummary = {
  id: string;
  title: ReturnType<typeof getTitle>;
  color: ReturnType<typeof getColor> | null;
  isTemplate?: true;
};

export const buildBoardSummaries = (elements: Iterable<ElementLike>): BoardSummary[] =>
  [...elements].flatMap((element) => {
    const id = getElementId(element);
    if (!id || !isBoard(element)) return [];

    const summary = { id, title: getTitle(element), color: getColor(element) ?? null };
    return isTemplateCustomBoard(element) ? { ...summary, isTemplate: true as const } : summary;
  });
