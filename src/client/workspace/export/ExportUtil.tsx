import type { ReactNode } from 'react';
import { PopupPanel } from '../../components/popupPanel/PopupPanel.tsx';
import { PopupToolButton } from '../../components/popupPanel/PopupToolButton.tsx';
import { PopupId, PopupSection } from '../../components/popupPanel/popupConstants.ts';
import { lazyView } from '../../routing/lazyView.tsx';

const ExportPopup = lazyView(() => import('./ExportPopup.tsx'), 'ExportPopup');

type ExportPopupFrameProps = {
  popupId: string;
  closeSection: PopupSection;
  /** Whoever only looks at the choice goes on writing. */
  preventFocus?: boolean;
  children: ReactNode;
};

export const ExportPopupFrame = ({ children, ...trigger }: ExportPopupFrameProps) => (
  <div className="ExportUtil CurrentBoardHeaderUtil">
    <PopupToolButton aria-label="Export" text="Export" showArrow {...trigger} />
    <PopupPanel popupId={trigger.popupId}>{children}</PopupPanel>
  </div>
);

export const ExportUtil = () => (
  <ExportPopupFrame popupId={PopupId.EXPORT} closeSection={PopupSection.HEADER}>
    <ExportPopup />
  </ExportPopupFrame>
);
