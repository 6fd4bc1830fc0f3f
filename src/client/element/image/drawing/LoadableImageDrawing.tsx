import { getDrawing } from '#common/drawings/drawingModel.ts';
import { lazyView } from '../../../routing/lazyView.tsx';
import type { ImageDrawingProps } from './ImageDrawing.tsx';

const ImageDrawing = lazyView(() => import('./ImageDrawing.tsx'), 'ImageDrawing');

export const LoadableImageDrawing = (props: ImageDrawingProps) =>
  getDrawing(props.element) && <ImageDrawing {...props} />;
