import { IMAGE_TYPES } from '#common/media/mediaConstants.ts';
import { getUserImage, type MaybeUser } from '#common/users/utils/userPropertyUtils.ts';
import type { MaybeAttachment } from './attachmentUtils.ts';
import { OptimisticImage } from './OptimisticImage.tsx';
import type { ImageLoadCallback } from './useProgressiveImageLoader.ts';

export type AvatarImageProps = {
  user?: MaybeUser;
  sizePx: number;
  attachment?: MaybeAttachment;
  onImageLoadCb?: ImageLoadCallback;
};

export const AvatarImage = ({ user, sizePx, attachment, onImageLoadCb }: AvatarImageProps) => (
  <div className="AvatarImage">
    <OptimisticImage
      imageType={IMAGE_TYPES.AVATAR}
      imageDetails={getUserImage(user)}
      attachmentDetails={attachment}
      widthPx={sizePx}
      forcedSize={{ width: sizePx, height: sizePx }}
      onImageLoadCb={onImageLoadCb}
    />
  </div>
);
