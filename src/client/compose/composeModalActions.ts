export const COMPOSE_MODAL_CLOSED = 'COMPOSE_MODAL_CLOSED';
export const COMPOSE_EMAIL_SET_EDITOR_STATE = 'COMPOSE_EMAIL_SET_EDITOR_STATE';
export const COMPOSE_MODAL_ADD_AND_REMOVE_RECIPIENTS = 'COMPOSE_MODAL_ADD_AND_REMOVE_RECIPIENTS';

export type RecipientChanges = { addedRecipients?: readonly string[]; removedRecipients?: readonly string[] };

export const addAndRemoveRecipients = (changes: RecipientChanges) =>
  ({ type: COMPOSE_MODAL_ADD_AND_REMOVE_RECIPIENTS, ...changes }) as const;

/** The message is plain text, as the mail's is. */
export const composeModalSetEditorState = (editorState: string) =>
  ({ type: COMPOSE_EMAIL_SET_EDITOR_STATE, editorState }) as const;

export const composeModalClosed = () => ({ type: COMPOSE_MODAL_CLOSED }) as const;

export type ComposeAction = ReturnType<
  typeof addAndRemoveRecipients | typeof composeModalSetEditorState | typeof composeModalClosed
>;
