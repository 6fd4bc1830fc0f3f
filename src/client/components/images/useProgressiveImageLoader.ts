import { useEffect, useState } from 'react';
import { SECOND } from '#common/utils/timeUtil.ts';
import { useUpdatedRef } from '../../utils/react/useUpdatedRef.ts';
import { toPictureUrl } from '../../utils/storageUrls.ts';
import {
  hasProgressiveImageFailed,
  hasProgressiveImageLoaded,
  markProgressiveImageAsFailed,
  markProgressiveImageAsLoaded,
} from './progressiveImagesSingleton.ts';

export const IMAGE_FADE_TIMEOUT = 300;

/** The delay doubles each time: the service may only be away for a moment. */
const FIRST_RETRY_DELAY = 2 * SECOND;
const MAX_RETRIES = 6;

/** Runs once the picture shows. */
export type ImageLoadCallback = (source: string) => void;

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
    const report = () => callback.current?.(source);
    if (hasProgressiveImageLoaded(source)) {
      show();
      return void report();
    }

    let isPreferred = true;
    let timer: ReturnType<typeof setTimeout> | undefined;

    function load(retries: number) {
      const image = new Image();
      image.onload = () => {
        markProgressiveImageAsLoaded({ source });
        if (!isPreferred) return;
        show();
        timer = setTimeout(report, IMAGE_FADE_TIMEOUT);
      };
      image.onerror = () => {
        markProgressiveImageAsFailed({ source });
        if (!isPreferred) return;
        setState((last) => ({ ...last, isError: true }));
        if (retries < MAX_RETRIES) timer = setTimeout(() => load(retries + 1), FIRST_RETRY_DELAY * 2 ** retries);
      };
      image.src = toPictureUrl(source);
    }
    load(0);

    return () => {
      isPreferred = false;
      clearTimeout(timer);
    };
  }, [source, callback]);

  return state;
}
