import { useEffect, useState } from 'react';
import { useUpdatedRef } from '../../utils/react/useUpdatedRef.ts';
import {
  hasProgressiveImageFailed,
  hasProgressiveImageLoaded,
  markProgressiveImageAsFailed,
  markProgressiveImageAsLoaded,
} from './progressiveImagesSingleton.ts';

export const IMAGE_FADE_TIMEOUT = 300;

/** Also runs after a failure, when the image has no natural width. */
export type ImageLoadCallback = (source: string, image: HTMLImageElement) => void;

/** Keeps the picture that is showing until the next address has loaded. */
export function useProgressiveImageLoader(source: string, onImageLoadCb?: ImageLoadCallback) {
  const [state, setState] = useState(() => ({
    visibleSource: source,
    hideImage: !hasProgressiveImageLoaded(source),
    isError: hasProgressiveImageFailed(source),
  }));
  const callback = useUpdatedRef(onImageLoadCb);

  useEffect(() => {
    const show = () =>
      setState((last) =>
        last.visibleSource === source && !last.hideImage && !last.isError
          ? last
          : { visibleSource: source, hideImage: false, isError: false },
      );
    if (hasProgressiveImageLoaded(source)) return show();

    let isPreferred = true;
    const image = new Image();
    const reportAfterFade = () => setTimeout(() => callback.current?.(source, image), IMAGE_FADE_TIMEOUT);

    image.onload = () => {
      markProgressiveImageAsLoaded({ source });
      if (!isPreferred) return;
      show();
      reportAfterFade();
    };
    image.onerror = () => {
      markProgressiveImageAsFailed({ source });
      if (!isPreferred) return;
      setState((last) => ({ ...last, isError: true }));
      reportAfterFade();
    };
    image.src = source;

    return () => {
      isPreferred = false;
    };
  }, [source, callback]);

  return state;
}
