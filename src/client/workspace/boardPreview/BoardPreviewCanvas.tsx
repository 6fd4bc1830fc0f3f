import { compact } from 'es-toolkit';
import { type RefObject, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { shallowEqual } from 'react-redux';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { canvasElementSorter } from '#common/elements/utils/elementSortUtils.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { EXPORT_ROOT_ELEMENT_ID } from '../../canvas/utils/canvasConstants.ts';
import { elementGraphSelector, parentIdMapSelector } from '../../element/selectors/elementGraphSelector.ts';
import { getElementPixelPosition } from '../../element/selectors/elementPositionSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { classNames } from '../../utils/classNames.ts';
import { globalGridSizeSelector } from '../../utils/grid/gridSizeSelector.ts';
import { getElementSortIndexMap } from '../main/elementStacking.ts';
import { ReadOnlyElement } from './ReadOnlyElement.tsx';
import './BoardPreviewCanvas.scss';

type BoardPreviewCanvasProps = {
  boardId: string;
  /** The preview takes the place of the page's canvas. */
  isDocument?: boolean;
  isMeasured?: boolean;
};

/** The margin of the built-in templates, in grid units: a template that is taken stays where its preview stood. */
const MARGIN = 4;
const EMPTY_FRAME = { left: 0, top: 0, width: 640, height: 400 };
const PLANE_ORIGIN = { x: 0, y: 0 };
const NOTHING_SELECTED = new Set<string>();

/** The elements on the board's canvas, from back to front. */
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
export function BoardPreviewCanvas({ isDocument, ...props }: BoardPreviewCanvasProps) {
  const elements = useAppSelector((state) => getCanvasElements(state, props.boardId));
  const parentIdMap = useAppSelector(parentIdMapSelector);
  const sortIndexMap = useMemo(
    () => getElementSortIndexMap(elements, { parentIdMap, selectedIds: NOTHING_SELECTED }),
    [elements, parentIdMap],
  );
  const gridSize = useAppSelector(globalGridSizeSelector);
  const layerRef = useRef<HTMLDivElement>(null);
  const { left, top, width, height } = useContentFrame(layerRef, MARGIN * gridSize);

  return (
    <div
      id={isDocument ? EXPORT_ROOT_ELEMENT_ID : undefined}
      className={classNames('BoardPreviewCanvas', { 'canvas-document': isDocument })}
      style={{ width, height }}
    >
      <div ref={layerRef} className="canvas-translation" style={{ left, top }}>
        {elements.map((element) => {
          const id = getElementId(element) ?? '';
          const { x, y } = getElementPixelPosition(element, PLANE_ORIGIN, gridSize);
          const style = { translate: `${x}px ${y}px`, zIndex: sortIndexMap[id] };
          return (
            <div key={id} className="CanvasElement" style={style}>
              <ReadOnlyElement {...props} element={element} />
            </div>
          );
        })}
      </div>
    </div>
  );
}
