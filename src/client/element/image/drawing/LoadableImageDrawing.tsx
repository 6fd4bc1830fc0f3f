import { lazyView } from '#client/routing/lazyView.tsx';
import { getDrawing } from '#common/drawings/drawingModel.ts';
import type { ImageDrawingProps } from './ImageDrawing.tsx';

const ImageDrawing = lazyView(() => import('./ImageDrawing.tsx'), 'ImageDrawing');

export const LoadableImageDrawing = (props: ImageDrawingProps) =>
  getDrawing(props.element) && <ImageDrawing {...props} />;
