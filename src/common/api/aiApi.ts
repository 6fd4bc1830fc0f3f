import type { IdeaObject } from '../ai/aiIdeaConversionUtils.ts';

export const AI_CONVERSATIONS_ROUTE = 'ai/conversations';
export const AI_TITLE_ROUTE = 'ai/conversations/title';
export const AI_STREAM_ROUTE = 'ai/conversations/stream';
export const AI_FEEDBACK_ROUTE = 'ai/feedback-reports';
export const AI_SHORTCUTS_ENTRY = 'ai/assistant-shortcuts';

export const CONVERSATION_HISTORY_LIMIT = 16;
export const MAX_TYPED_TEXT_LENGTH = 2000;

export type AIConversationMessage = {
  role: string;
  /** What the user asked, or the assistant's ideas as structured text. */
  content: string;
  /** Whether the user is shown the message, and whether the assistant reads it. */
  visibility: { user: boolean; assistant: boolean };
};

export type AiConversationStub = { _id: string; title: string };
export type AiConversation = AiConversationStub & { messages: AIConversationMessage[] };
export type AiPromptRequest = { conversationId: string; prompts: AIConversationMessage[] };

export type AiDebugInfo = {
  prompt: AIConversationMessage[];
  completionContent: string;
  usage: { model: string; prompts: number; completions: number };
};

export type AiStreamEvent = {
  conversationId: string;
  idea?: IdeaObject;
  debug?: AiDebugInfo;
  error?: { message: string };
};

export type PromptShortcut = {
  id: string;
  isRoot?: boolean;
  /** The heading above its children. */
  question?: string;
  promptText?: string;
  /** Sent in place of `promptText`, or beside it when there is a method. */
  assistantPromptText?: string;
  placeholderText?: string;
  requireTextInput?: boolean;
  /** Names a function of the window that adds hidden text to the prompt. */
  getPromptMethodName?: string;
  children: PromptShortcut[];
};
