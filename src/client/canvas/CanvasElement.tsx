import { memo } from 'react';
import { Element } from '../element/Element.tsx';
import { ElementPositioner } from '../element/ElementPositioner.tsx';
import type { ElementPlacementProps } from '../element/elementViewTypes.ts';

type CanvasElementProps = ElementPlacementProps & { sortIndex?: number };

export const CanvasElement = memo(function CanvasElement({ sortIndex, ...placement }: CanvasElementProps) {
  return (
    <ElementPositioner elementId={placement.elementId} zIndex={sortIndex}>
      <div className="CanvasElement">
        <Element {...placement} />
      </div>
    </ElementPositioner>
  );
});
