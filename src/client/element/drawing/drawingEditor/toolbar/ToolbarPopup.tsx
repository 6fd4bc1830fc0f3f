import type { ReactNode } from 'react';
import { OutsideClickManager } from '#client/components/popupPanel/OutsideClickManager.tsx';
import { FloatingPanel } from '#client/components/tooltips/FloatingPanel.tsx';
import { TooltipPosition } from '#client/components/tooltips/tooltipConstants.ts';

type ToolbarPopupProps = { buttonSelector: string; className: string; onClose: () => void; children: ReactNode };

export const ToolbarPopup = ({ buttonSelector, className, onClose, children }: ToolbarPopupProps) => (
  <FloatingPanel
    selector={buttonSelector}
    position={TooltipPosition.TOP}
    distance={16}
    className={`light ${className}`}
  >
    <OutsideClickManager visible closePopup={onClose} ignoredClicksSelector={buttonSelector}>
      {children}
    </OutsideClickManager>
  </FloatingPanel>
);
