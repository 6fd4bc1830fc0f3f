import { useEffect } from 'react';

/** Tells the style sheets what a fractional pixel ratio lacks to the next whole one. */
export function usePixelRatioAdjustment() {
  useEffect(() => {
    const ratio = window.devicePixelRatio;
    document.body.style.setProperty('--pixel-ratio-adjustment', `${Math.ceil(ratio) - ratio}px`);
  }, []);
}
