import type { ReactNode } from 'react';
import type { ImageDetails } from '#common/media/imageSizeUtils.ts';
import { AttachmentImage } from './AttachmentImage.tsx';
import { getAttachmentPreviewUri, type MaybeAttachment } from './attachmentUtils.ts';
import { ResponsiveProgressiveImage, type ResponsiveProgressiveImageProps } from './ResponsiveProgressiveImage.tsx';

export type OptimisticImageProps = Omit<ResponsiveProgressiveImageProps, 'imageDetails' | 'style'> & {
  imageDetails?: ImageDetails | null;
  attachmentDetails?: MaybeAttachment;
  children?: ReactNode;
};

/** Shows the local preview of an upload while the stored picture loads behind it. */
export function OptimisticImage({ imageDetails, attachmentDetails, children, ...props }: OptimisticImageProps) {
  const preview = getAttachmentPreviewUri(attachmentDetails);
  if (!imageDetails && !preview) return null;

  return (
    <div className="OptimisticImage">
      <AttachmentImage {...props} attachmentDetails={attachmentDetails} />
      {imageDetails && (
        <ResponsiveProgressiveImage
          {...props}
          imageDetails={imageDetails}
          style={{ display: preview ? 'none' : 'block' }}
        />
      )}
      {children}
    </div>
  );
}
