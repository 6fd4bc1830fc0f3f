import { type ReactNode, useEffect } from 'react';
import { buildImageUrl, chooseImageSize, type ImageDetails } from '#common/media/imageSizeUtils.ts';
import type { ImageType } from '#common/media/mediaConstants.ts';
import { logger } from '../../logger/logger.ts';

export type ResponsiveImageProps = {
  imageType: ImageType;
  imageDetails: ImageDetails;
  widthPx: number;
  heightPx?: number;
  /** The copy is at least this wide, however small it is drawn. */
  minCopyWidth?: number;
};

/** Hands its child the address of the stored size that is sharp on this screen. */
export function ResponsiveImageFACC(props: ResponsiveImageProps & { children: (source: string) => ReactNode }) {
  const { imageType, imageDetails, widthPx, heightPx = 0, minCopyWidth = 0, children } = props;
  const density = window.devicePixelRatio;
  const source = buildImageUrl(
    chooseImageSize(Math.max(widthPx * density, minCopyWidth), heightPx * density, imageDetails, imageType),
    imageDetails,
  );

  useEffect(() => {
    if (!source) logger.warn(`Expected a source '${source}' but unable to find it`);
  }, [source]);

  return source ? children(source) : null;
}
