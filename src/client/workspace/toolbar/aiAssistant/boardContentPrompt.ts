import { getCurrentBoard } from '#client/currentBoard/currentBoardIdSelector.ts';
import { getThreadComments } from '#client/element/comment/store/commentsSelector.ts';
import { getChildElements } from '#client/element/dnd/draggedElements.ts';
import type { AppThunk, RootState } from '#client/store/storeTypes.ts';
import {
  convertIdeasToStructuredText,
  convertIdeaToStructuredText,
  getEstimatedTokenLength,
  IDEA_SEPARATOR,
  type IdeaObject,
  IdeaType,
} from '#common/ai/aiIdeaConversionUtils.ts';
import { getColorDefaultHexValue } from '#common/colors/elementColorFormatUtil.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { isElementInList, isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getColor, getElementId, getElementType, getUrl } from '#common/elements/utils/elementPropertyUtils.ts';
import { sortBy2dPosition, sortByScoreProperty } from '#common/elements/utils/elementSortUtils.ts';
import { isBoard, isTask } from '#common/elements/utils/elementTypeUtils.ts';
import { getElementTexts } from '#common/search/searchableTexts.ts';

const PROMPT_MAX_TOKEN_LENGTH = 1024;

function convertElementToIdea(element: ImQVElement): IdeaObject {
  const texts = getElementTexts(element).filter((text) => text !== getUrl(element));
  const text = texts.join('\n').trim();
  const hex = getElementType(element) === ElementType.COLOR_SWATCH_TYPE && getColorDefaultHexValue(getColor(element));
  if (hex) return { type: IdeaType.COLOR, text, hex };
  return { type: isTask(element) ? IdeaType.TASK : IdeaType.IDEA, text };
}

/** The canvas from top to bottom, then the list. What stands in a column or a to-do list follows it. */
function getInReadingOrder(state: RootState, parent: ImQVElement): ImQVElement[] {
  const children = getChildElements(state, getElementId(parent));
  return [
    ...children.filter(isElementOnCanvas).sort(sortBy2dPosition),
    ...children.filter(isElementInList).sort(sortByScoreProperty),
  ].flatMap((child) => (isBoard(child) ? [child] : [child, ...getInReadingOrder(state, child)]));
}

function getBoardIdeaContent(state: RootState): IdeaObject[] {
  const board = getCurrentBoard(state);
  if (!board) return [];

  const elements = getInReadingOrder(state, board);
  const comments = elements
    .filter((element) => getElementType(element) === ElementType.COMMENT_THREAD_TYPE)
    .flatMap((thread) => getThreadComments(state, { threadId: getElementId(thread) ?? '' }))
    .map(({ text }): IdeaObject => ({ type: IdeaType.IDEA, text: getEditorJsonText(text) }));
  const ideas = [...elements.map(convertElementToIdea), ...comments];
  return [convertElementToIdea(board), ...ideas.filter(({ text, hex }) => text || hex)];
}

/** An idea that does not fit is skipped; a later, smaller one may still be taken. */
export function getLimitedIdeaContent(ideas: IdeaObject[], limit: number) {
  let total = 0;
  return ideas.filter((idea) => {
    const cost = getEstimatedTokenLength(convertIdeaToStructuredText(idea));
    if (total + cost > limit) return false;
    total += cost;
    return true;
  });
}

const currentBoardContentSelector = (state: RootState) =>
  convertIdeasToStructuredText(getLimitedIdeaContent(getBoardIdeaContent(state), PROMPT_MAX_TOKEN_LENGTH));

export const getCurrentBoardContentPrompt = (): AppThunk<string> => (_dispatch, getState) =>
  IDEA_SEPARATOR + currentBoardContentSelector(getState());
