import type { ComponentProps } from 'react';
import { classNames } from '../../utils/classNames.ts';
import { toCssUrl } from '../../utils/cssUtil.ts';
import { toPictureUrl } from '../../utils/storageUrls.ts';
import './images.scss';

type BackgroundImageProps = ComponentProps<'div'> & { source?: string | readonly string[] };

export function BackgroundImage({ source, className, style, ...props }: BackgroundImageProps) {
  const backgroundImage = source && [source].flat().map(toPictureUrl).map(toCssUrl).join(',');
  return <div {...props} className={classNames('BackgroundImage', className)} style={{ backgroundImage, ...style }} />;
}
