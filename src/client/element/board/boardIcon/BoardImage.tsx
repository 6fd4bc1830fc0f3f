import { lazyView } from '#client/routing/lazyView.tsx';
import { gridPointsToPixels } from '#client/utils/grid/gridUtils.ts';
import { ICON_VIEW_COLORS } from '#common/colors/colorConstants.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getColor, getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import type { useAttachment } from '../../attachments/useAttachment.ts';
import { getColorCssValue } from '../../utils/elementColorStyleUtils.ts';
import './boardMarks.scss';

const ElementImage = lazyView(() => import('#client/components/images/ElementImage.tsx'), 'ElementImage');

type BoardImageProps = ReturnType<typeof useAttachment> & { element: ImQVElement; size: number; gridSize: number };

export function BoardImage({ element, size, gridSize, ...upload }: BoardImageProps) {
  const side = gridPointsToPixels(size, gridSize);
  const square = { width: side, height: side };
  const isTransparent = getImage(element)?.transparent;
  const background = isTransparent ? null : getColorCssValue(getColor(element), ICON_VIEW_COLORS);

  return (
    <div
      className="BoardImage"
      style={{ ...square, background: background ?? undefined }}
      data-transparent={isTransparent || undefined}
    >
      <ElementImage {...upload} imageType="BOARD" element={element} widthPx={side} forcedSize={square} />
    </div>
  );
}
