import type { ReactNode } from 'react';
import { COLORS } from '#common/colors/colorConstants.ts';
import { getColorDisplayValue } from '#common/colors/elementColorFormatUtil.ts';
import { getColor, getContentField, getShowCaption } from '#common/elements/utils/elementPropertyUtils.ts';
import type { Size } from '#common/maths/geometry/geometryTypes.ts';
import { Caption } from '../../components/caption/Caption.tsx';
import { getPaddingForAspectRatio } from '../../components/images/aspectRatioUtils.ts';
import { classNames } from '../../utils/classNames.ts';
import { ElementSheet } from '../ElementSheet.tsx';
import type { ElementContainerProps, ElementViewProps } from '../elementViewTypes.ts';
import { SheetReactions } from '../reactions/SheetReactions.tsx';
import { getColorCssValue, getCssPropertyForTextOnColor } from '../utils/elementColorStyleUtils.ts';
import {
  getElementCardCropInset,
  getElementCardRenderedWidthPx,
  getElementCardWidthGU,
  isElementBelowEditableWidth,
} from '../utils/elementUtil.ts';
import { getSwatchSize } from './colorSwatchSize.ts';
import './ColorSwatch.scss';

/** The width in grid units from which the value has room. */
const MIN_WIDTH_FOR_VALUE = 15;
const SMALL_WIDTH = 16;
const UNREADABLE_COLOR = '#FFFFFF';

/** With the view's props alone, the swatch is read-only. */
type ColorSwatchProps = ElementViewProps &
  Partial<ElementContainerProps> & {
    tempSize?: { width: number };
    tempMediaSize?: Size;
    /** Draws the value in place of the read-only one. */
    renderValue?: (value: string) => ReactNode;
    onSwatchDoubleClick?: () => void;
    children?: ReactNode;
  };

function ColorSwatchRenderer(props: ColorSwatchProps) {
  const { element, gridSize, inList, tempMediaSize, renderValue } = props;
  const color = getColor(element);
  const css = getColorCssValue(color);
  const size = tempMediaSize ?? getSwatchSize(element);
  const hasRoomForValue = Boolean(inList) || size.width / gridSize >= MIN_WIDTH_FOR_VALUE;
  const value = getContentField(element, 'showColorValue') && hasRoomForValue ? getColorDisplayValue(color) : null;

  const paddingBottom = getPaddingForAspectRatio({
    forcedSize: size,
    cropToGrid: !inList,
    cropInset: getElementCardCropInset(inList),
    widthPx: getElementCardRenderedWidthPx(props),
    gridSize,
  });

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the toolbar's colour tool does the same
    <div
      className={classNames('ColorSwatchRenderer', { 'color-target': props.isSelected })}
      style={{ background: css ?? UNREADABLE_COLOR }}
      onDoubleClick={props.onSwatchDoubleClick}
    >
      <div style={{ paddingBottom }} />
      {value && (
        <div
          className="color-value color-contrast-target"
          style={{ color: getCssPropertyForTextOnColor(color, true, COLORS) }}
        >
          {renderValue ? renderValue(value.toUpperCase()) : value.toUpperCase()}
        </div>
      )}
      <SheetReactions {...props} />
    </div>
  );
}

export const ColorSwatch = ({ children, ...props }: ColorSwatchProps) => (
  <ElementSheet
    {...props}
    baseClass={classNames('ColorSwatch ColorSwatchContainer', {
      'small-width': getElementCardWidthGU(props) < SMALL_WIDTH,
      'caption-visible': getShowCaption(props.element) && !isElementBelowEditableWidth(props),
    })}
    hasInnerReactions
  >
    <ColorSwatchRenderer {...props} />
    <Caption {...props} />
    {children}
  </ElementSheet>
);
