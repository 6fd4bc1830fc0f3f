import { compact } from 'es-toolkit';
import { type RefObject, useLayoutEffect, useRef, useState } from 'react';
import { shallowEqual } from 'react-redux';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { canvasElementSorter } from '#common/elements/utils/elementSortUtils.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { elementGraphSelector } from '../../element/selectors/elementGraphSelector.ts';
import { getElementPixelPosition } from '../../element/selectors/elementPositionSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { globalGridSizeSelector } from '../../utils/grid/gridSizeSelector.ts';
import { ReadOnlyElement } from './ReadOnlyElement.tsx';
import './BoardPreviewCanvas.scss';

type BoardPreviewCanvasProps = { boardId: string; id?: string; isMeasured?: boolean; isHighQuality?: boolean };

/** In grid units, as the built-in templates have it: one that is taken stays where its preview stood. */
const MARGIN = 4;
const EMPTY_FRAME = { left: 0, top: 0, width: 640, height: 400 };
const PLANE_ORIGIN = { x: 0, y: 0 };

/** From back to front. */
const getCanvasElements = createShallowSelector(
  getElements,
  (state: RootState, boardId: string) => elementGraphSelector(state)[boardId],
  (elements, ids = []) =>
    compact(ids.map((id) => elements.get(id)))
      .filter(isElementOnCanvas)
      .sort(canvasElementSorter),
);

function measureFrame(layer: HTMLElement, nodes: Element[], margin: number) {
  const origin = layer.getBoundingClientRect();
  const boxes = nodes.map((node) => node.getBoundingClientRect()).filter(({ width, height }) => width || height);
  if (boxes.length === 0) return EMPTY_FRAME;

  const left = Math.min(...boxes.map((box) => box.left)) - margin;
  const top = Math.min(...boxes.map((box) => box.top)) - margin;
  return {
    left: Math.round(origin.left - left),
    top: Math.round(origin.top - top),
    width: Math.round(Math.max(...boxes.map((box) => box.right)) + margin - left),
    height: Math.round(Math.max(...boxes.map((box) => box.bottom)) + margin - top),
  };
}

/** The size of what the layer draws, and its place in that. Views and fonts arrive late, so it keeps watching. */
function useContentFrame(layerRef: RefObject<HTMLElement | null>, margin: number) {
  const [frame, setFrame] = useState(EMPTY_FRAME);

  useLayoutEffect(() => {
    const layer = layerRef.current;
    if (!layer) return undefined;

    const measure = () => {
      const nodes = [...layer.querySelectorAll(':scope > *, .line-path, .LineLabel')];
      for (const node of layer.children) resizes.observe(node);
      const next = measureFrame(layer, nodes, margin);
      setFrame((last) => (shallowEqual(last, next) ? last : next));
    };
    const resizes = new ResizeObserver(measure);
    const changes = new MutationObserver(measure);
    changes.observe(layer, { subtree: true, childList: true, attributeFilter: ['d', 'style'] });
    measure();
    return () => {
      resizes.disconnect();
      changes.disconnect();
    };
  }, [layerRef, margin]);

  return frame;
}

/** All elements of any loaded board at their places, read-only, on a document that just holds them. */
export function BoardPreviewCanvas({ id, ...props }: BoardPreviewCanvasProps) {
  const elements = useAppSelector((state) => getCanvasElements(state, props.boardId));
  const gridSize = useAppSelector(globalGridSizeSelector);
  const layerRef = useRef<HTMLDivElement>(null);
  const { left, top, width, height } = useContentFrame(layerRef, MARGIN * gridSize);

  return (
    <div id={id} className="BoardPreviewCanvas" style={{ width, height }}>
      <div ref={layerRef} className="canvas-translation" style={{ left, top }}>
        {elements.map((element, zIndex) => {
          const { x, y } = getElementPixelPosition(element, PLANE_ORIGIN, gridSize);
          return (
            <div key={getElementId(element)} className="CanvasElement" style={{ translate: `${x}px ${y}px`, zIndex }}>
              <ReadOnlyElement {...props} element={element} />
            </div>
          );
        })}
      </div>
    </div>
  );
}
