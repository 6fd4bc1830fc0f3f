import { useEffect, useState } from 'react';
import { SECOND } from '#common/utils/timeUtil.ts';
import { useUpdatedRef } from '../../utils/react/useUpdatedRef.ts';
import { findOpenedPicture, openKeptPicture } from '../../utils/services/keptPictures.ts';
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

/** In ms. After that, a small copy stands in for a picture that is still on its way. */
const LATE = SECOND;

const toShown = (address: string) => ({ visibleSource: address, hideImage: false, isError: false });

/** Runs once the picture shows. */
export type ImageLoadCallback = (source: string) => void;

/**
 * Keeps the picture that is showing until the next address has loaded. Until then, and while the service is away, any of
 * the `copies` stands in for it: the same picture in other sizes, of which this device may have one.
 */
export function useProgressiveImageLoader(
  source: string,
  onImageLoadCb?: ImageLoadCallback,
  copies: readonly string[] = [],
) {
  const [state, setState] = useState(() => {
    const sizes = [source, ...copies];
    const loaded = sizes.find(hasProgressiveImageLoaded) ?? findOpenedPicture(sizes);
    return {
      visibleSource: loaded ?? source,
      hideImage: !loaded,
      isError: !loaded && hasProgressiveImageFailed(source),
    };
  });
  const callback = useUpdatedRef(onImageLoadCb);
  const standIns = useUpdatedRef(copies);

  useEffect(() => {
    const show = (address: string) =>
      setState((last) =>
        last.visibleSource === address && !last.hideImage && !last.isError ? last : toShown(address),
      );
    const report = () => callback.current?.(source);
    if (hasProgressiveImageLoaded(source)) {
      show(source);
      return void report();
    }

    let isPreferred = true;
    let timer: ReturnType<typeof setTimeout> | undefined;

    /** On a dead line nothing is refused either, so this is not left to the last. */
    async function showKept({ hasFailed = false } = {}) {
      const address = await openKeptPicture([source, ...standIns.current]);
      if (!isPreferred || hasProgressiveImageLoaded(source)) return;
      if (address) setState((last) => (hasFailed || last.hideImage ? toShown(address) : last));
      else if (hasFailed) setState((last) => ({ ...last, isError: true }));
    }
    const lateTimer = setTimeout(showKept, LATE);

    function showCopy([copy, ...others]: readonly string[]) {
      if (!isPreferred || hasProgressiveImageLoaded(source)) return;
      if (!copy) return void showKept({ hasFailed: true });
      if (hasProgressiveImageLoaded(copy)) return show(copy);
      const image = new Image();
      image.onload = () => {
        markProgressiveImageAsLoaded({ source: copy });
        showCopy([copy]);
      };
      image.onerror = () => showCopy(others);
      image.src = toPictureUrl(copy);
    }

    function load(retries: number) {
      const image = new Image();
      image.onload = () => {
        markProgressiveImageAsLoaded({ source });
        if (!isPreferred) return;
        show(source);
        timer = setTimeout(report, IMAGE_FADE_TIMEOUT);
      };
      image.onerror = () => {
        markProgressiveImageAsFailed({ source });
        if (!isPreferred) return;
        if (retries === 0) showCopy(standIns.current.filter((copy) => copy !== source));
        if (retries < MAX_RETRIES) timer = setTimeout(() => load(retries + 1), FIRST_RETRY_DELAY * 2 ** retries);
      };
      image.src = toPictureUrl(source);
    }
    load(0);

    return () => {
      isPreferred = false;
      clearTimeout(timer);
      clearTimeout(lateTimer);
    };
  }, [source, callback, standIns]);

  return state;
}
