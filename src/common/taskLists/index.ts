/*
 * Defines the to-do list as an element type: what a new one contains, its display name and the
 * text by which it is searched.
 */
import { createObjectConstructor } from '../elements/elementConstructor.ts';
import { never } from '../elements/elementContentQueries.ts';
import { defineElementType } from '../elements/elementRegistry.ts';
import { ElementType } from '../elements/elementTypes.ts';
import { getTitle } from '../elements/utils/elementPropertyUtils.ts';
import { TASK_LIST_DISPLAY_NAME } from './taskListConstants.ts';

/**
 * Merges with the shared interface, so that these keys are typed there too. It adds nothing at
 * runtime.
 */
declare module '../elements/elementModel.ts' {
  interface ContentFields {
    titleSuggestionAck: boolean;
    deleteTasksDismissed: boolean;
  }
}

const objectConstructorFn = createObjectConstructor(ElementType.TASK_LIST_TYPE, () => ({
  title: null,
  showTitle: false,
}));

export const registerTaskList = defineElementType({
  elementType: ElementType.TASK_LIST_TYPE,
  objectConstructorFn,
  displayName: TASK_LIST_DISPLAY_NAME,
  searchedTexts: [getTitle],
  isWorthRestoring: never,
  isDeletedForGood: never,
});
