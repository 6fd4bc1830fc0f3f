import type { ReactNode } from 'react';
import { PopupPanel } from '../../components/popupPanel/PopupPanel.tsx';
import { PopupToolButton } from '../../components/popupPanel/PopupToolButton.tsx';
import { PopupId, PopupSection } from '../../components/popupPanel/popupConstants.ts';
import { lazyView } from '../../routing/lazyView.tsx';

const ExportPopup = lazyView(() => import('./ExportPopup.tsx'), 'ExportPopup');

type ExportPopupFrameProps = { popupId: string; closeSection: PopupSection; children: ReactNode };

export const ExportPopupFrame = ({ popupId, closeSection, children }: ExportPopupFrameProps) => (
  <div className="ExportUtil CurrentBoardHeaderUtil">
    <PopupToolButton aria-label="Export" popupId={popupId} closeSection={closeSection} text="Export" showArrow />
    <PopupPanel popupId={popupId}>{children}</PopupPanel>
  </div>
);

export const ExportUtil = () => (
  <ExportPopupFrame popupId={PopupId.EXPORT} closeSection={PopupSection.HEADER}>
    <ExportPopup />
  </ExportPopupFrame>
);
