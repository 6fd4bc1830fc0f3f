import type { ElementChanges } from '#common/elements/elementActionTypes.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getShowTitle, getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import {
  DELETE_TASKS_SUGGESTION_DISMISSED_PROPERTY,
  SHOW_TITLE_PROPERTY,
  TITLE_SUGGESTION_ACK_PROPERTY,
} from '#common/taskLists/taskListConstants.ts';
import type { TaskRow } from '#common/taskLists/taskRows.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { editElement } from '../actions/elementEditActions.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { unlessRefused } from '../actions/RefusedEditError.ts';
import type { ElementViewProps } from '../elementViewTypes.ts';
import { FeatureSuggestions } from '../feature/FeatureSuggestions.tsx';
import { deleteCompletedTasks, getFinishedTaskIds } from './taskListActions.ts';
import { getDeleteTasksSuggestionDismissed, getTitleSuggestionAck } from './taskListSelector.ts';

/** With fewer to-dos than these, neither question is worth asking. */
const MIN_TASKS = 3;

const shouldShowTitleSuggestion = (list: MaybeElement) =>
  !getShowTitle(list) && !getTitle(list) && !getTitleSuggestionAck(list);

const shouldShowDeleteTasksSuggestion = (list: MaybeElement) => !getDeleteTasksSuggestionDismissed(list);

type Props = ElementViewProps & { isDue: boolean; rows: TaskRow[] };

export function TaskListFeatureSuggestions({ rows, ...props }: Props) {
  const { elementId: id, element } = props;
  const dispatch = useAppDispatch();
  const hasManyFinished = useAppSelector((state) => getFinishedTaskIds(state, rows).length >= MIN_TASKS);
  const update = (changes: ElementChanges) => dispatch(updateElement({ id, changes }));

  const titleSuggestion = rows.length >= MIN_TASKS &&
    shouldShowTitleSuggestion(element) && {
      question: 'Add a title to this list?',
      onConfirm() {
        update({ [SHOW_TITLE_PROPERTY]: true, [TITLE_SUGGESTION_ACK_PROPERTY]: true });
        dispatch(editElement({ id }));
      },
      onDismiss: () => update({ [TITLE_SUGGESTION_ACK_PROPERTY]: true }),
    };

  const deleteSuggestion = hasManyFinished &&
    shouldShowDeleteTasksSuggestion(element) && {
      question: 'Delete completed tasks?',
      onConfirm: () => unlessRefused(() => dispatch(deleteCompletedTasks(id))),
      onDismiss: () => update({ [DELETE_TASKS_SUGGESTION_DISMISSED_PROPERTY]: true }),
    };

  return <FeatureSuggestions {...props} suggestions={[titleSuggestion, deleteSuggestion]} />;
}
