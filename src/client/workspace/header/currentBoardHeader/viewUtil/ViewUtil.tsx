import { useEffect, useState } from 'react';
import { useLiveZoomScale } from '#client/canvas/zoom/useLiveZoomScale.ts';
import { getZoomTextInUnits } from '#client/canvas/zoom/zoomDisplayUtils.ts';
import { asPercentage } from '#client/canvas/zoom/zoomStepUtils.ts';
import { PopupPanel } from '#client/components/popupPanel/PopupPanel.tsx';
import { PopupToolButton } from '#client/components/popupPanel/PopupToolButton.tsx';
import { PopupId, PopupSection } from '#client/components/popupPanel/popupConstants.ts';
import { lazyView } from '#client/routing/lazyView.tsx';
import { SECOND } from '#common/utils/timeUtil.ts';
import './ViewUtil.scss';

const FULL_SIZE_SHOWN_MS = SECOND;

/** Both sections are loaded as one, so that the popup comes whole and the keyboard enters it at the top. */
const ViewPopupContent = lazyView(() => import('./ViewPopupContent.tsx'), 'ViewPopupContent');

/** The percentage while the board is zoomed, and for a moment after it has come back to full size. */
function ViewLabel() {
  const scale = useLiveZoomScale();
  const isZoomed = scale !== 1;
  const [wasZoomed, setWasZoomed] = useState(isZoomed);

  useEffect(() => {
    const timer = setTimeout(() => setWasZoomed(isZoomed), isZoomed ? 0 : FULL_SIZE_SHOWN_MS);
    return () => clearTimeout(timer);
  }, [isZoomed]);

  if (!isZoomed && !wasZoomed) return 'View';
  return <span className="tool-text-zoom-scale">{getZoomTextInUnits(asPercentage(scale))}</span>;
}

export const ViewUtil = () => (
  <div className="ViewUtil CurrentBoardHeaderUtil ScaleUtil">
    <PopupToolButton
      aria-label="View"
      popupId={PopupId.VIEW}
      closeSection={PopupSection.HEADER}
      text={<ViewLabel />}
      showArrow
    />
    <PopupPanel popupId={PopupId.VIEW} className="ViewPopup">
      <ViewPopupContent />
    </PopupPanel>
  </div>
);
