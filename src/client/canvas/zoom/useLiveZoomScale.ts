import { useEffect, useState } from 'react';
import { useAppSelector } from '../../store/storeHooks.ts';
import { canvasZoomScaleSelector } from '../store/canvasZoomSelector.ts';
import { zoomState } from './zoomStateSingleton.ts';

/** Redraws its view on every frame of a zoom, so it is for small views only. */
export function useLiveZoomScale() {
  const committedScale = useAppSelector(canvasZoomScaleSelector);
  const [liveScale, setLiveScale] = useState<number>();

  useEffect(() => {
    const handleEnd = () => setLiveScale(undefined);
    const handleScale = (scale: number) => {
      setLiveScale(scale);
      zoomState.registerZoomEndSubscriber(handleEnd);
    };
    zoomState.registerZoomSubscriber(handleScale);
    return () => zoomState.unregisterZoomSubscriber(handleScale);
  }, []);

  return liveScale ?? committedScale;
}
