import { lazyView } from '#client/routing/lazyView.tsx';
import { gridPointsToPixels } from '#client/utils/grid/gridUtils.ts';
import { ICON_VIEW_COLORS } from '#common/colors/colorConstants.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getColor, getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { getColorCssValue } from '../../utils/elementColorStyleUtils.ts';
import './boardMarks.scss';

const ElementImage = lazyView(() => import('#client/components/images/ElementImage.tsx'), 'ElementImage');

export function BoardImage({ element, size, gridSize }: { element: ImQVElement; size: number; gridSize: number }) {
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
      <ElementImage imageType="BOARD" element={element} widthPx={side} forcedSize={square} />
    </div>
  );
}
