import type { AdminElement } from '#common/api/adminApi.ts';
import { BoardSection } from '#common/boards/boardConstants.ts';
import { ActionButton } from '../components/ActionButton.tsx';
import { AdminDashboardForm, AdminField, type FormValues } from '../components/AdminDashboardForm.tsx';
import {
  adminElementRestoreShallow,
  adminElementRestoreToRootBoard,
  adminMoveToBoard,
  fixCanvasOriginHttp,
  undoCanvasOriginResetHttp,
} from './adminElementService.ts';
import { readElementId } from './readElementId.ts';

type ElementActionsProps = { element: AdminElement; refreshGraph: () => Promise<void> };

export function RestoreActions({ element: { _id, location }, refreshGraph }: ElementActionsProps) {
  const isGone = location?.section === BoardSection.DELETED || location?.section === BoardSection.TRASH;

  return (
    <div className="AdminDashboardActionList actions">
      {isGone && (
        <ActionButton
          title="Restore it alone, in place"
          action={() => adminElementRestoreShallow(_id).then(refreshGraph)}
        />
      )}
      <ActionButton
        // An element that is not gone loses its present place, which nobody remembers.
        destructive={!isGone}
        title="Restore to root board"
        action={() => adminElementRestoreToRootBoard(_id).then(refreshGraph)}
      />
    </div>
  );
}

export function AdminDashboardElementActions({ element, refreshGraph }: ElementActionsProps) {
  async function move({ boardId }: FormValues) {
    await adminMoveToBoard(element._id, readElementId(boardId));
    await refreshGraph();
  }

  return (
    <>
      <h2>Repair</h2>
      <RestoreActions element={element} refreshGraph={refreshGraph} />
      <AdminDashboardForm submitLabel="Move" successMessage="moved" onSubmit={move}>
        <AdminField label="Board id to move to" name="boardId" required />
      </AdminDashboardForm>
    </>
  );
}

export const CanvasOriginActions = ({
  boardId,
  refreshGraph,
}: {
  boardId: string;
  refreshGraph: () => Promise<void>;
}) => (
  <>
    <h2>Canvas origin</h2>
    <p>The fix shifts everything on the canvas until nothing lies above or left of its corner.</p>
    <div className="AdminDashboardActionList actions">
      <ActionButton
        title="Fix the canvas origin"
        doneMessage="fixed"
        action={() => fixCanvasOriginHttp(boardId).then(refreshGraph)}
      />
      <ActionButton
        title="Undo the last fix"
        doneMessage="undone"
        action={() => undoCanvasOriginResetHttp(boardId).then(refreshGraph)}
      />
    </div>
  </>
);
