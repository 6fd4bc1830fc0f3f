import type { CSSProperties } from 'react';
import { classNames } from '../../utils/classNames.ts';
import { Icon } from '../icons/Icon.tsx';
import './images.scss';

const SMALL_BELOW_PX = 60;

type MissingImageProps = {
  src?: string;
  style?: CSSProperties;
  width?: number;
  height?: number;
  paddingBottom?: string;
  showBrokenIconOnError?: boolean;
};

export function MissingImage({ src, style, width, height, paddingBottom, showBrokenIconOnError }: MissingImageProps) {
  const small = [width, height].some((side) => side !== undefined && side < SMALL_BELOW_PX);
  // With a padding the box is as wide as its parent, like the picture that it stands for.
  const size = paddingBottom ? { paddingBottom } : { width, height };

  return (
    <div className="MissingImage" data-missing-image-src={src} style={{ ...style, ...size }}>
      {showBrokenIconOnError && (
        <div className={classNames('missing-image-icon-container', { small })} role="img" aria-label="Missing image">
          <Icon name="image-missing" />
        </div>
      )}
    </div>
  );
}
