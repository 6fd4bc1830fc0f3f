import { lazyView } from '#client/routing/lazyView.tsx';
import { getDrawing } from '#common/drawings/drawingModel.ts';
import type { ImageDrawingProps } from './ImageDrawing.tsx';

const ImageDrawing = lazyView(() => import('./ImageDrawing.tsx'), 'ImageDrawing');

export const LoadableImageDrawing = (props: ImageDrawingProps) =>
  getDrawing(props.element) && <ImageDrawing {...props} />;

/** With the view that shows what is saved: it would vanish until that has come, on a broken line for long. */
export async function loadImageDrawingEditor() {
  const [module] = await Promise.all([import('./ImageDrawingEditor.tsx'), ImageDrawing.preload()]);
  return module;
}
