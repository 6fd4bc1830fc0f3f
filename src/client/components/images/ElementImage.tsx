import { useEffect, useEffectEvent, useState } from 'react';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getImage, getMedia } from '#common/elements/utils/elementPropertyUtils.ts';
import { asObject } from '#common/utils/immutableHelper.ts';
import { isAttachmentFetched, type MaybeAttachment } from './attachmentUtils.ts';
import { OptimisticImage, type OptimisticImageProps } from './OptimisticImage.tsx';

type ElementImageProps = Omit<OptimisticImageProps, 'imageDetails' | 'attachmentDetails' | 'onImageLoadCb'> & {
  element: ImQVElement;
  attachment?: MaybeAttachment;
  /** The upload is done and its stored picture has loaded: the attachment can go. */
  onAttachmentReplaced?: () => void;
};

export function ElementImage({ element, attachment, onAttachmentReplaced, mediaDetails, ...props }: ElementImageProps) {
  const imageDetails = getImage(element);
  const [loadedSource, setLoadedSource] = useState<string>();

  // The picture may load before or after the upload is marked as done.
  const isReplaced =
    isAttachmentFetched(attachment) &&
    !!loadedSource &&
    Object.values(asObject<object>(imageDetails ?? {})).includes(loadedSource);
  const reportReplaced = useEffectEvent(() => onAttachmentReplaced?.());
  useEffect(() => {
    if (isReplaced) reportReplaced();
  }, [isReplaced]);

  return (
    <OptimisticImage
      {...props}
      imageDetails={imageDetails}
      mediaDetails={mediaDetails ?? getMedia(element)}
      attachmentDetails={attachment}
      onImageLoadCb={attachment ? setLoadedSource : undefined}
    />
  );
}
