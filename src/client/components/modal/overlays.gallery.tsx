import { useState } from 'react';
import { Specimen } from '../../gallery/Specimen.tsx';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { Toast } from '../../structural/toast/Toast.tsx';
import { ToastDismissButton } from '../../structural/toast/ToastDismissButton.tsx';
import { ToastProvider } from '../../structural/toast/ToastProvider.tsx';
import { ToastRenderer } from '../../structural/toast/ToastRenderer.tsx';
import { StyledButton } from '../buttons/StyledButton.tsx';
import { DesktopErrorModal } from '../error/DesktopErrorModal.tsx';
import { ERROR_CONTENT_MAP, getErrorNoticeContent } from '../error/getErrorNoticeContent.ts';
import { OutsideClickManager } from '../popupPanel/OutsideClickManager.tsx';
import { PopupPanel } from '../popupPanel/PopupPanel.tsx';
import { PopupToolButton } from '../popupPanel/PopupToolButton.tsx';
import { PopupVisible } from '../popupPanel/PopupVisible.tsx';
import { closePopup } from '../popupPanel/popupActions.ts';
import { PopupModeMenu } from '../popupPanel/types/PopupModeMenu.tsx';
import { PopupActionsSection } from '../popupPanel/types/popupLayouts.tsx';
import { EmptyPopupMessage, PopupErrorMessage } from '../popupPanel/types/popupMessages.tsx';
import { FloatingArrow } from '../tooltips/FloatingArrow.tsx';
import { FloatingPanel } from '../tooltips/FloatingPanel.tsx';
import { TooltipSource } from '../tooltips/TooltipSource.tsx';
import { WorkspaceTooltipManager } from '../tooltips/WorkspaceTooltipManager.tsx';
import { Modal } from './Modal.tsx';
import { modalOpened } from './modalActions.ts';
import { WorkspaceModalManager, type WorkspaceModalProps } from './WorkspaceModalManager.tsx';

function Failing(): never {
  throw new Error('This view fails on purpose');
}

function FloatingPopup({ id }: { id: string }) {
  const dispatch = useAppDispatch();
  const close = () => dispatch(closePopup(id, false));
  return (
    <>
      <PopupToolButton popupId={id} text="Can edit" showArrow />
      <PopupVisible popupId={id}>
        <FloatingPanel className="light" selector={`.popup-trigger-${id}`}>
          <OutsideClickManager visible popupId={id} closePopup={close}>
            <StyledButton onClickFn={close}>Can comment</StyledButton>
          </OutsideClickManager>
        </FloatingPanel>
      </PopupVisible>
    </>
  );
}

const MODES = [
  { slug: 'all', title: 'All' },
  { slug: 'mine', title: 'Mine' },
  { slug: 'old', title: 'Old', disabled: true },
];
const NOTICE_DATA = {
  error: { code: 'EXAMPLE', message: 'Board not found' },
  attachmentErrors: ['The image failed to upload'],
};
const MODALS = {
  SHARE: ({ close }: WorkspaceModalProps) => (
    <Modal overlay close={close}>
      <h2>Share this board</h2>
      <p>Anyone with the link can look, but not edit.</p>
      <FloatingPopup id="in-modal" />
      <PopupActionsSection>
        <StyledButton className="primary" onClickFn={close}>
          Done
        </StyledButton>
      </PopupActionsSection>
    </Modal>
  ),
  SHORTCUTS: ({ close }: WorkspaceModalProps) => (
    <Modal overlay close={close}>
      <Failing />
    </Modal>
  ),
};

export function PopupsAndTooltips() {
  const [mode, setMode] = useState('all');
  return (
    <>
      <Specimen label="Popups">
        <FloatingPopup id="rights" />
        <PopupToolButton popupId="failing" text="Failing popup" />
        <PopupPanel popupId="failing">
          <Failing />
        </PopupPanel>
      </Specimen>
      <Specimen label="Tooltip and arrow">
        <TooltipSource enabled triggerOnMouseEnter delay={700} tooltipText="Undo" shortcut={['cmd', 'Z']}>
          <StyledButton id="undo-example">Undo</StyledButton>
        </TooltipSource>
        <WorkspaceTooltipManager />
        <FloatingArrow selector="#undo-example" position="right" distance={8} animate />
      </Specimen>
      <Specimen label="Popup contents" stacked>
        <PopupModeMenu
          modeList={MODES}
          popupMode={mode}
          setMode={(choice) => setMode(choice.mode)}
          showSearch
          searchPlaceholder="Search images..."
        />
        {mode === 'all' ? (
          <EmptyPopupMessage message="Nothing found" secondary="Try a shorter word." />
        ) : (
          <PopupErrorMessage description="The search failed." onCtaClick={() => setMode('all')} />
        )}
      </Specimen>
    </>
  );
}

export function ModalsAndNotices() {
  const dispatch = useAppDispatch();
  const [noticeId, setNoticeId] = useState<string>();
  return (
    <>
      <Specimen label="Modals">
        <StyledButton onClickFn={() => dispatch(modalOpened('SHARE'))}>Open modal</StyledButton>
        <StyledButton onClickFn={() => dispatch(modalOpened('SHORTCUTS'))}>Failing modal</StyledButton>
        <WorkspaceModalManager modals={MODALS} />
      </Specimen>
      <Specimen label="Error notices" wide>
        {[...ERROR_CONTENT_MAP.keys()].map((id) => (
          <StyledButton key={id} onClickFn={() => setNoticeId(id)}>
            {id}
          </StyledButton>
        ))}
        <DesktopErrorModal
          errorNoticeContent={getErrorNoticeContent(noticeId)}
          errorNoticeData={NOTICE_DATA}
          close={() => setNoticeId(undefined)}
        />
      </Specimen>
    </>
  );
}

export function Toasts() {
  const [isShown, setIsShown] = useState(false);
  const hide = () => setIsShown(false);
  return (
    <Specimen label="Toasts">
      <ToastProvider>
        <StyledButton onClickFn={() => setIsShown(true)}>Show toasts</StyledButton>
        {isShown && (
          <>
            <Toast>
              Board saved to Home<StyledButton onClickFn={hide}>Undo</StyledButton>
            </Toast>
            <Toast>
              Uploading 3 files
              <ToastDismissButton onClickFn={hide} />
            </Toast>
          </>
        )}
        <ToastRenderer />
      </ToastProvider>
    </Specimen>
  );
}
