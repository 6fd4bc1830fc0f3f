import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getViewBox } from '../../../utils/svgUtils.ts';
import { DrawingSvg } from '../../drawing/DrawingSvg.tsx';
import { getImageDrawingFrame } from './imageDrawingFrame.ts';
import './ImageDrawing.scss';

export const ImageDrawing = ({ element }: { element: MaybeElement }) => (
  <DrawingSvg className="ImageDrawing" element={element} viewBox={getViewBox(getImageDrawingFrame(element)?.crop)} />
);
