/*
 * Shows an error notice in the full-screen modal, with the content component and the modal's
 * behaviour both taken from `errorNoticeContent`.
 */
import { FullScreenErrorModal } from '../modal/FullScreenErrorModal.tsx';
import type { ErrorNoticeData } from './errorModalActions.ts';
import type { ErrorNoticeContent } from './getErrorNoticeContent.ts';

export type ErrorNoticeViewProps = {
  errorNoticeContent?: ErrorNoticeContent;
  errorNoticeData?: ErrorNoticeData;
  close: () => void;
};

export function DesktopErrorModal({ errorNoticeContent, errorNoticeData, close }: ErrorNoticeViewProps) {
  // No content means no open notice.
  if (!errorNoticeContent) return null;
  // `preventModalClose` withholds `close` from the modal only; the content still receives it and
  // can end the notice itself.
  const { component: Content, withoutModalOverlay, preventModalClose } = errorNoticeContent;
  return (
    <FullScreenErrorModal overlay={!withoutModalOverlay} close={preventModalClose ? undefined : close}>
      <Content {...errorNoticeData} close={close} />
    </FullScreenErrorModal>
  );
}
