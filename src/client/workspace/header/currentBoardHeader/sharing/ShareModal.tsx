import { useEffect } from 'react';
import { Modal } from '#client/components/modal/Modal.tsx';
import { modalClosed } from '#client/components/modal/modalActions.ts';
import { ModalName } from '#client/components/modal/modalConstants.ts';
import type { WorkspaceModalProps } from '#client/components/modal/WorkspaceModalManager.tsx';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { canShareCurrentBoard } from '../shareUtil/boardAvatarsSelector.ts';
import { BoardEditorAddSection } from './editors/BoardEditorAddSection.tsx';
import { BoardEditorsSection } from './editors/BoardEditorsSection.tsx';
import { PublishBoardSection } from './publish/PublishBoardSection.tsx';
import './ShareModal.scss';

export function ShareModal({ currentBoardId, close }: WorkspaceModalProps) {
  const dispatch = useAppDispatch();
  const canShare = useAppSelector(canShareCurrentBoard);

  // A modal that stayed open unseen would hold back the board's keys and come up again on the next board.
  useEffect(() => {
    if (!canShare) dispatch(modalClosed(ModalName.SHARE));
  }, [dispatch, canShare]);

  if (!canShare || !currentBoardId) return null;

  return (
    <Modal
      modalName={ModalName.SHARE}
      className="ShareModal ShareModalContent"
      overlay
      alignTop
      padding={false}
      close={close}
    >
      <section className="editors">
        <h2>Share this board</h2>
        <BoardEditorAddSection boardId={currentBoardId} />
        <BoardEditorsSection boardId={currentBoardId} />
      </section>
      <PublishBoardSection boardId={currentBoardId} />
    </Modal>
  );
}
