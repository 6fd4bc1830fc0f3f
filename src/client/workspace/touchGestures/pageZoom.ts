import { useEffect } from 'react';
import { PlatformType } from '#common/platform/platformTypes.ts';
import { getPlatformTypeSelector } from '../../platform/platformSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';

let isBlocked = false;
let isReading = false;

function update() {
  // Whoever has an enlarged page can undo that, at its edges.
  const isEnlarged = window.visualViewport?.scale !== 1;
  document.documentElement.style.touchAction = isBlocked && !isReading && !isEnlarged ? 'pan-x pan-y' : '';
}

/** Elsewhere a pinch beside the board would enlarge the page, and the board takes those for itself that could undo it. */
export function blockPageZoom(signal: AbortSignal) {
  isBlocked = true;
  update();
  signal.addEventListener('abort', () => {
    isBlocked = false;
    update();
  });
}

/** The browser shows a page anew at its initial scale when that changes. */
function resetPageZoom() {
  const meta = document.querySelector<HTMLMetaElement>('meta[name="viewport"]');
  if (!meta || window.visualViewport?.scale === 1) return;
  const { content } = meta;
  meta.content = `${content}, initial-scale=0.999, maximum-scale=1`;
  // Only a layout makes it so.
  document.body.getBoundingClientRect();
  meta.content = content;
}

/** Lets fingers enlarge the page for as long as something is open by itself. Other systems would not take that back. */
export function useReadingZoom() {
  const isAndroid = useAppSelector(getPlatformTypeSelector) === PlatformType.android;

  useEffect(() => {
    if (!isAndroid) return;
    isReading = true;
    update();
    return () => {
      isReading = false;
      resetPageZoom();
      update();
    };
  }, [isAndroid]);
}
