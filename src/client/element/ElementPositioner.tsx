import { type CSSProperties, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { requestMeasuringInside } from '../components/measurementsStore/measuringObserver.ts';
import { useAppSelector } from '../store/storeHooks.ts';
import { makeGetElementPixelPosition } from './selectors/elementPositionSelector.ts';
import './ElementPositioner.scss';

/** So near the board's left or upper edge, in pixels, an element has to know how much room it has there. */
const MAX_ROOM_ON_LEFT = 20;
const MAX_ROOM_ABOVE = 40;

type ElementPositionerProps = { elementId: string; zIndex?: number; children?: ReactNode };

/** Places its children where the element stands on the canvas. */
export function ElementPositioner({ elementId, zIndex, children }: ElementPositionerProps) {
  const [getPixelPosition] = useState(makeGetElementPixelPosition);
  const position = useAppSelector((state) => getPixelPosition(state, { elementId }));
  const nodeRef = useRef<HTMLDivElement>(null);

  // A new canvas origin moves the elements inside without redrawing them.
  useLayoutEffect(() => {
    if (nodeRef.current) requestMeasuringInside(nodeRef.current);
  }, [position]);

  // The place is set without translate3d, which would give every element a graphics layer of its own.
  const transform = `translate(${position.x}px, ${position.y}px)`;
  const style: CSSProperties & { '--room-on-left'?: string; '--room-above'?: string } = { transform, zIndex };
  if (position.x < MAX_ROOM_ON_LEFT) style['--room-on-left'] = `${position.x}px`;
  if (position.y < MAX_ROOM_ABOVE) style['--room-above'] = `${position.y}px`;

  return (
    <div ref={nodeRef} className="ElementPositioner" style={style}>
      {children}
    </div>
  );
}
