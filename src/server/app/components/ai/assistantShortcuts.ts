/*
 * Holds the tree of shortcuts that the assistant offers: a root question, two entries about the
 * current board and three that ask for a topic.
 */
import type { PromptShortcut } from '#common/api/aiApi.ts';

/** The typed text completes the sentence that `opening` begins. */
const aboutTopic = (id: string, promptText: string, opening: string, example: string): PromptShortcut => ({
  id,
  promptText,
  assistantPromptText: opening,
  question: `${opening}…`,
  placeholderText: `For example: ${example}`,
  requireTextInput: true,
  children: [],
});

const aboutBoard = (id: string, promptText: string): PromptShortcut => ({
  id,
  promptText,
  assistantPromptText: promptText,
  getPromptMethodName: 'getCurrentBoardContentPrompt',
  children: [],
});

/**
 * Each sentence needs a word that answerRules recognizes as a kind, and an opening must end in a
 * word such as "for". "List the tasks for" with "a move" typed after it then reads as tasks about
 * "a move".
 */
export const ASSISTANT_SHORTCUTS: PromptShortcut = {
  id: 'root',
  isRoot: true,
  question: 'What would you like help with?',
  children: [
    aboutBoard('board-ideas', 'Suggest ideas for this board'),
    aboutBoard('board-tasks', 'Suggest next steps for this board'),
    aboutTopic('ideas', 'Brainstorm a topic', 'Brainstorm ideas for', 'a neighbourhood book festival'),
    aboutTopic('tasks', 'Plan a project', 'List the tasks for', 'moving to a new studio'),
    aboutTopic('colors', 'Find a color palette', 'Suggest a color palette for', 'a seaside café'),
  ],
};
