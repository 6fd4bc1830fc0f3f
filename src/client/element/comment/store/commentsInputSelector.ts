import type { RootState } from '#client/store/storeTypes.ts';
import { doesEditorJsonHaveText } from '#common/documentEditor/richContentQueries.ts';
import { getCurrentBoardShownIds } from '../../selectors/currentBoardSelector.ts';

type InputProps = { _id: string };

/** By the id of the thread, or of the posted comment that is being edited. */
export const getCommentInputs = (state: RootState) => state.get('app').get('commentsInput');

export const getLocalCommentInputIsEditing = (state: RootState, { _id }: InputProps) =>
  !!getCommentInputs(state).get(_id)?.isEditing;

export const getLocalCommentInputText = (state: RootState, { _id }: InputProps) =>
  getCommentInputs(state).get(_id)?.text;

export const getHasUnsavedCommentInput = (state: RootState, props: InputProps) =>
  getLocalCommentInputIsEditing(state, props) || doesEditorJsonHaveText(getLocalCommentInputText(state, props));

/** What is written and not sent, on whatever board. */
export const getCommentDrafts = (state: RootState) =>
  [...getCommentInputs(state)].flatMap(([_id, { text }]) =>
    text && doesEditorJsonHaveText(text) ? { _id, text } : [],
  );

/** Only new comments count as unsaved: the edit of a posted one is saved when it is left. */
export const selectUnsavedCommentsOnCurrentBoardCount = (state: RootState) =>
  getCommentInputs(state).count(
    (_input, _id) => getHasUnsavedCommentInput(state, { _id }) && !!getCurrentBoardShownIds(state)?.includes(_id),
  );
