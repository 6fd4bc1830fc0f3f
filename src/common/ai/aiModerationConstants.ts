/**
 * Defines the complaints that can be made about an AI answer, and the shapes of the request and
 * the report that carry them.
 */
export const AI_FEEDBACK_OPTIONS = [
  { id: 'HARMFUL_CONTENT', title: 'The content was harmful, unsafe or offensive', friendlyTitle: 'Harmful' },
  { id: 'INACCURATE_CONTENT', title: 'The content contained factual inaccuracies', friendlyTitle: 'Inaccurate' },
  { id: 'INCORRECT_FORMATTING', title: 'The formatting was incorrect', friendlyTitle: 'Incorrect formatting' },
  { id: 'NO_RESPONSE', title: 'Nothing was returned at all', friendlyTitle: 'No response' },
] as const;

/**
 * Derived from the ids, which `as const` keeps as literals, so an option added above is accepted
 * in requests too.
 */
export type AiFeedbackType = (typeof AI_FEEDBACK_OPTIONS)[number]['id'];

export type AiFeedbackRequest = {
  conversationId: string;
  title?: string;
  feedbackCategories: AiFeedbackType[];
  debugInfo?: Record<string, unknown>;
  text?: string;
};

export type AiFeedbackReport = AiFeedbackRequest & {
  _id: string;
  userId: string;
  status: 'Open' | 'Resolved';
  updatedAt: number;
};
