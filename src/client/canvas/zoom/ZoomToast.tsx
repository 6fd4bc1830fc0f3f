import { useEffect, useState } from 'react';
import { SECOND } from '#common/utils/timeUtil.ts';
import { Button } from '../../components/buttons/Button.tsx';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { Toast } from '../../structural/toast/Toast.tsx';
import { useLiveZoomScale } from './useLiveZoomScale.ts';
import { zoomReset } from './zoomActions.ts';
import { getZoomTextInUnits } from './zoomDisplayUtils.ts';
import { asPercentage } from './zoomStepUtils.ts';
import './ZoomToast.scss';

const HIDE_DELAY = SECOND;

/** Tells the zoom for a moment after it has changed, and on a board that opens zoomed. A tap leads back to 100%. */
export function ZoomToast() {
  const dispatch = useAppDispatch();
  const scale = useLiveZoomScale();
  const [isVisible, setIsVisible] = useState(false);

  useEffect(() => {
    if (scale !== 1) setIsVisible(true);
    const timer = setTimeout(() => setIsVisible(false), HIDE_DELAY);
    return () => clearTimeout(timer);
  }, [scale]);

  if (!isVisible) return null;
  return (
    <Toast className="ZoomToast">
      <Button className="ZoomToastContents" title="Zoom to 100%" onClick={() => dispatch(zoomReset())}>
        {getZoomTextInUnits(asPercentage(scale))}
      </Button>
    </Toast>
  );
}
