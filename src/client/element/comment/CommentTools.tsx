import type { MouseEvent } from 'react';
import { AnchorButton } from '../../components/buttons/AnchorButton.tsx';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { stopEventPropagation } from '../../utils/dom/domUtil.ts';
import { keepEditing } from './commentEditor/CommentEditor.tsx';
import { submitActiveComment } from './commentEditor/submitComment.ts';

type CommentToolsProps = { isUpdating: boolean; onEdit: () => void; onDelete: () => void };

function Tool({ label, run }: { label: string; run: () => void }) {
  function handleClick(event: MouseEvent) {
    event.stopPropagation();
    run();
  }
  return (
    <AnchorButton onMouseDown={keepEditing} onClick={handleClick} onDoubleClick={stopEventPropagation}>
      {label}
    </AnchorButton>
  );
}

/** What the author can do with a comment. */
export function CommentTools({ isUpdating, onEdit, onDelete }: CommentToolsProps) {
  const dispatch = useAppDispatch();
  return (
    <div className="CommentTools">
      {isUpdating && <Tool label="Delete" run={onDelete} />}
      {isUpdating ? (
        <Tool label="Save" run={() => dispatch(submitActiveComment())} />
      ) : (
        <Tool label="Edit" run={onEdit} />
      )}
    </div>
  );
}
