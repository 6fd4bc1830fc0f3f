import { getImageUrls } from '#common/media/imageSizeUtils.ts';
import { prop } from '#common/utils/immutableHelper.ts';
import { getAspectRatio, getPaddingForAspectRatio, type SizeLike } from './aspectRatioUtils.ts';
import { ProgressiveImage, type ProgressiveImageProps } from './ProgressiveImage.tsx';
import { ResponsiveImageFACC, type ResponsiveImageProps } from './ResponsiveImageFACC.tsx';

export type ResponsiveProgressiveImageProps = ResponsiveImageProps &
  Pick<
    ProgressiveImageProps,
    'onImageLoadCb' | 'style' | 'alt' | 'forcedSize' | 'showBrokenIconOnError' | 'isPreview'
  > & {
    /** Its proportions win over the picture's own. */
    mediaDetails?: SizeLike;
    cropToGrid?: boolean;
    cropInset?: number;
    gridSize?: number;
  };

function getRenderedImageHeight(savedSize: SizeLike | undefined, widthPx: number) {
  const aspectRatio = getAspectRatio(savedSize);
  return aspectRatio && widthPx / aspectRatio;
}

export function ResponsiveProgressiveImage(props: ResponsiveProgressiveImageProps) {
  const { imageDetails, mediaDetails, forcedSize } = props;
  const ownSize = { width: prop<number>('width', imageDetails), height: prop<number>('height', imageDetails) };
  const paddingBottom = getPaddingForAspectRatio({
    ...props,
    forcedSize: [forcedSize, mediaDetails, ownSize].find(getAspectRatio),
  });

  return (
    <ResponsiveImageFACC heightPx={forcedSize?.height} {...props}>
      {(source) => (
        <ProgressiveImage
          {...props}
          source={source}
          copies={getImageUrls(imageDetails, props.imageType)}
          thumbnail={prop<string>('thumb', imageDetails)}
          transparent={prop<boolean>('transparent', imageDetails)}
          paddingBottom={paddingBottom}
          imageAspectRatio={getRenderedImageHeight(ownSize, 1)}
        />
      )}
    </ResponsiveImageFACC>
  );
}
