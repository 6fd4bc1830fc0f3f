/*
 * Registers the to-do list with its views, creation tool, preloading, height estimate and toolbar.
 * The views come from loadable wrappers, so their code is fetched separately. The toolbar mixes
 * tools for the list itself with tools for a to-do, which show up only if the list holds exactly
 * one and no editor is active.
 */
import { ElementType } from '#common/elements/elementTypes.ts';
import { getShowTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isTask } from '#common/elements/utils/elementTypeUtils.ts';
import { registerTaskList } from '#common/taskLists/index.ts';
import { TOOL_SETS, TOOLBAR_TOOLS } from '../../workspace/toolbar/config/toolbarToolConfig.ts';
import type { ToolbarSelection } from '../../workspace/toolbar/toolbarTypes.ts';
import { LoadableTaskListContainer, LoadableTaskListPresentational, preloadTaskEditing } from './loadableTaskViews.ts';

/** The height in grid units. The record does not tell how many to-dos a list has: this reckons with three. */
const ROWS_HEIGHT = 11;
const TITLE_HEIGHT = 3;

const { COLOR, TITLE, DUE_DATE, ASSIGNMENT, REACTION } = TOOLBAR_TOOLS;

/** A list with one to-do stands for that to-do. */
const taskToolAvailabilityPredicate = ({ editorKey, selectedChildElements }: ToolbarSelection) =>
  !editorKey && selectedChildElements.count(isTask) === 1;

/**
 * Each tool is copied before it gets the new predicate, so the shared entries in TOOLBAR_TOOLS
 * keep their own.
 */
const taskTools = [DUE_DATE, ASSIGNMENT, REACTION].map((tool) => ({
  ...tool,
  availabilityPredicate: taskToolAvailabilityPredicate,
}));

export const registerTaskListViews = () =>
  registerTaskList({
    containerComponent: LoadableTaskListContainer,
    presentationalComponent: LoadableTaskListPresentational,
    mainEditorKey: ElementType.TASK_LIST_TYPE,
    creationTool: 'ELEMENT_TASK_LIST',
    earlyTyping: null,
    preloadEditing: preloadTaskEditing,
    // A list without a shown title is reckoned at 11 units, one with it at 14.
    estimateHeight: (list) => ROWS_HEIGHT + (getShowTitle(list) ? TITLE_HEIGHT : 0),
    tools: { selected: [COLOR, TITLE, ...taskTools, ...TOOL_SETS.MULTI_SELECT_ARRANGEMENT] },
  });
