import { getDrawing } from '#common/drawings/drawingModel.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { lazyView } from '../../../routing/lazyView.tsx';

const ImageDrawing = lazyView(() => import('./ImageDrawing.tsx'), 'ImageDrawing');

export const LoadableImageDrawing = ({ element }: { element: MaybeElement }) =>
  getDrawing(element) && <ImageDrawing element={element} />;
