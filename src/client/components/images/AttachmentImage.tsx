import { prop } from '#common/utils/immutableHelper.ts';
import { classNames } from '../../utils/classNames.ts';
import { getPaddingForAspectRatio } from './aspectRatioUtils.ts';
import { getAttachmentImageSize, getAttachmentPreviewUri } from './attachmentUtils.ts';
import type { OptimisticImageProps } from './OptimisticImage.tsx';
import './images.scss';

export function AttachmentImage(props: OptimisticImageProps) {
  const { attachmentDetails, forcedSize, mediaDetails, cropToGrid, widthPx } = props;
  const preview = getAttachmentPreviewUri(attachmentDetails);
  if (!preview) return null;

  const size =
    forcedSize ?? mediaDetails ?? (cropToGrid ? getAttachmentImageSize(attachmentDetails) : { width: widthPx });
  const paddingBottom = getPaddingForAspectRatio({ ...props, forcedSize: size });

  return (
    <div className={classNames('AttachmentImage', { 'force-aspect-ratio': paddingBottom })} style={{ paddingBottom }}>
      <img
        src={preview}
        width={prop<number>('width', size)}
        height={prop<number>('height', size)}
        alt=""
        draggable={false}
      />
    </div>
  );
}
