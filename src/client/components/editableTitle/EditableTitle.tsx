import type { ReactElement } from 'react';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { cleanEditableContent, cutText, normaliseTitle } from '#common/utils/stringUtil.ts';
import { updateElement } from '../../element/actions/elementUpdateActions.ts';
import { toContentEdit } from '../../element/drafts/useDraft.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import { getNewTransactionId } from '../../utils/undoRedo/undoRedoTransactionManager.ts';
import {
  ElementSimpleContentEditable,
  type ElementSimpleContentEditableProps,
} from './ElementSimpleContentEditable.tsx';

const DEFAULT_MAX_LENGTH = 200;

export type EditableTitleProps = Pick<
  ElementSimpleContentEditableProps,
  | 'isEditing'
  | 'isEditable'
  | 'isSelected'
  | 'selectFirst'
  | 'opensOnDoubleClick'
  | 'selectAllOnEdit'
  | 'filterQuery'
  | 'maxLength'
  | 'onStartEditing'
  | 'onStopEditing'
> & {
  element: ImQVElement | undefined;
  elementId: string;
  className?: string;
  /** Shown while the element has no title. */
  initialValue?: string;
  wrapTitleElement?: ReactElement | null;
  /** Takes over the saving. */
  onUpdate?: (update: { title: string; transactionId: number }) => void;
};

export function EditableTitle(props: EditableTitleProps) {
  const {
    element,
    elementId,
    className,
    initialValue = '',
    wrapTitleElement,
    maxLength = DEFAULT_MAX_LENGTH,
    onUpdate,
    ...editorProps
  } = props;
  const dispatch = useAppDispatch();
  const title = getTitle(element) || initialValue;

  function handleUpdate(text: string) {
    const newTitle = normaliseTitle(text);
    if (!newTitle) return;
    if (onUpdate) onUpdate({ title: text, transactionId: getNewTransactionId() });
    else if (newTitle !== title) {
      dispatch(updateElement({ id: elementId, changes: { title: newTitle }, transactionId: getNewTransactionId() }));
    }
  }

  function getEdit(text: string) {
    const newTitle = normaliseTitle(text);
    return newTitle ? toContentEdit(elementId, { title: newTitle }, { title: getTitle(element) ?? null }) : undefined;
  }

  return (
    <div className={classNames('EditableTitle', className, { editing: props.isEditable && props.isEditing })}>
      <ElementSimpleContentEditable
        {...editorProps}
        className="editable-title"
        label="Title"
        enterKeyHint="done"
        multiline
        maxLength={maxLength}
        wrapContent={wrapTitleElement}
        cleanContent={(text) => cleanEditableContent(cutText(text, maxLength).trim())}
        onUpdate={handleUpdate}
        getEdit={getEdit}
        onUndo={() => dispatch(undoAction())}
      >
        {title}
      </ElementSimpleContentEditable>
    </div>
  );
}
