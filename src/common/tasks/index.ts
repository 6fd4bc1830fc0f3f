/*
 * Defines the to-do as an element type and declares the content fields for its completion, due
 * date, reminder and assignments.
 */
import { createObjectConstructor } from '../elements/elementConstructor.ts';
import { never } from '../elements/elementContentQueries.ts';
import { defineElementType } from '../elements/elementRegistry.ts';
import { ElementType } from '../elements/elementTypes.ts';
import { getTextContent } from '../elements/utils/elementPropertyUtils.ts';
import { TASK_DISPLAY_NAME } from './tasksConstants.ts';

declare module '../elements/elementModel.ts' {
  interface ContentFields {
    isComplete: boolean;
    showDueDate: boolean;
    /**
     * `getTaskDueDate` reads this as ISO text and drops what cannot be parsed.
     */
    dueDate: unknown;
    hasDueDateTime: boolean;
    dueReminder: string;
    dueReminderTimestamp: number;
    showAssignments: boolean;
    /**
     * An array, of which `getTaskAssignment` reads the first entry only.
     */
    assignments: unknown;
  }
}

/**
 * The other fields are not set here; the getters in taskContent.ts read a missing flag as false.
 */
const objectConstructorFn = createObjectConstructor(ElementType.TASK_TYPE, () => ({ textContent: null }));

export const registerTask = defineElementType({
  elementType: ElementType.TASK_TYPE,
  objectConstructorFn,
  displayName: TASK_DISPLAY_NAME,
  searchedTexts: [getTextContent],
  isWorthRestoring: never,
  isDeletedForGood: never,
});
