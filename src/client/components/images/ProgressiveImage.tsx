import type { CSSProperties } from 'react';
import { classNames } from '../../utils/classNames.ts';
import { toPictureUrl } from '../../utils/storageUrls.ts';
import { BackgroundImage } from './BackgroundImage.tsx';
import { MissingImage } from './MissingImage.tsx';
import { type ImageLoadCallback, useProgressiveImageLoader } from './useProgressiveImageLoader.ts';

export type ProgressiveImageProps = {
  source: string;
  /** The addresses of the same picture in all its sizes, the largest first. */
  copies?: readonly string[];
  thumbnail?: string;
  onImageLoadCb?: ImageLoadCallback;
  style?: CSSProperties;
  alt?: string;
  forcedSize?: { width?: number; height?: number };
  transparent?: boolean;
  /** A percentage that gives the box its proportions. Without it the picture does. */
  paddingBottom?: string;
  /** The picture's height divided by its width, to compare with the padding. */
  imageAspectRatio?: number;
  showBrokenIconOnError?: boolean;
  isPreview?: boolean;
};

export function ProgressiveImage(props: ProgressiveImageProps) {
  const { source, thumbnail, style, alt = '', forcedSize, paddingBottom, imageAspectRatio } = props;
  const { hideImage, visibleSource, isError } = useProgressiveImageLoader(source, props.onImageLoadCb, props.copies);
  const size = { width: forcedSize?.width, height: forcedSize?.height };

  if (isError) {
    return (
      <MissingImage
        src={source}
        style={style}
        {...size}
        paddingBottom={paddingBottom}
        showBrokenIconOnError={props.showBrokenIconOnError}
      />
    );
  }

  const isFlatterThanBox = !!imageAspectRatio && imageAspectRatio < Number.parseFloat(paddingBottom ?? '') / 100;
  return (
    <BackgroundImage
      className={classNames('ProgressiveImage', { 'force-aspect-ratio': paddingBottom })}
      style={{ ...style, paddingBottom }}
      source={props.transparent || props.isPreview ? undefined : thumbnail}
    >
      <img
        className={classNames('image-node', { transparent: hideImage, 'fit-vertical': isFlatterThanBox })}
        src={toPictureUrl(visibleSource)}
        alt={alt}
        draggable={false}
        {...size}
      />
    </BackgroundImage>
  );
}
