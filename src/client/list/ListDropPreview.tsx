import type { Ref } from 'react';
import { getElementSize } from '../element/elementSize.ts';
import { useAppSelector } from '../store/storeHooks.ts';
import { getGridSize } from '../utils/grid/gridSizeSelector.ts';
import { useCurrentDrag } from '../workspace/dnd/useCurrentDrag.ts';

/** The place that a drop would take, as high as the element that is held. */
export function ListDropPreview({ ref }: { ref?: Ref<HTMLDivElement> }) {
  const gridSize = useAppSelector(getGridSize);
  const element = useCurrentDrag().item?.element;

  return (
    <div ref={ref} className="ListDropPreview">
      <div className="preview-line" style={{ height: element && getElementSize(element, gridSize).height }} />
    </div>
  );
}
