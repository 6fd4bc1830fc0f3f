import { useMemo } from 'react';
import { getDrawing } from '#common/drawings/drawingModel.ts';
import { getSvgString } from '#common/drawings/getSvgString.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { classNames } from '../../utils/classNames.ts';
import { createMarkup } from '../../utils/react/createMarkup.ts';
import { cleanDrawingSvg } from './drawingMarkup.ts';
import './DrawingSvg.scss';

type DrawingSvgProps = {
  element: MaybeElement;
  /** The part of the frame to show, where that is not all of it. */
  viewBox?: string | null;
  className?: string;
};

/** An element's drawing as it was saved, laid over the nearest positioned parent. */
export function DrawingSvg({ element, viewBox, className }: DrawingSvgProps) {
  const svg = getDrawing(element)?.svg;
  const markup = useMemo(() => svg && createMarkup(cleanDrawingSvg(getSvgString(svg, viewBox))), [svg, viewBox]);
  if (!markup) return null;

  return <div className={classNames('DrawingSvg svg-content', className)} dangerouslySetInnerHTML={markup} />;
}
