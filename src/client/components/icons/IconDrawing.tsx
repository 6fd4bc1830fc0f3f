/*
 * Turns a drawing into an svg whose `color` is the ink, so that shapes painted with "currentColor"
 * take it. A shape with a shadow is drawn through a filter of its own; `shadow` is split off
 * first, because it is no attribute of a path.
 */
import { memo, useId } from 'react';
import type { Drawing, Shape } from './drawing.ts';

/** "toolbar-h1" has the class "toolbar-h-1", "notification-color_swatch" has "notification-color-swatch". */
const getClassName = (name: string) => `Icon ${name.match(/[a-z]+|\d+/g)?.join('-')}`;

function ShadowedPath({ shadow, ...path }: Shape) {
  // The filter is found by its id in the whole page, so two icons must not share one.
  const id = useId();
  return (
    <>
      <filter id={id} x="-50%" y="-50%" width="200%" height="200%" colorInterpolationFilters="sRGB">
        <feDropShadow dx={0} dy={1} stdDeviation={1.25} floodColor={shadow} />
      </filter>
      <path {...path} filter={`url(#${id})`} />
    </>
  );
}

/**
 * The sets hand out the same drawing object each time, so `memo` can skip a render when name and
 * drawing are unchanged.
 */
export const IconDrawing = memo(function IconDrawing({ name, drawing }: { name: string; drawing: Drawing }) {
  const { width, height, viewBox, ink, shapes } = drawing;
  return (
    <svg
      xmlns="http://www.w3.org/2000/svg"
      width={width}
      height={height}
      viewBox={viewBox}
      className={getClassName(name)}
      color={ink}
      aria-hidden="true"
    >
      <g fillRule="evenodd" strokeLinecap="round" strokeLinejoin="round">
        {shapes.map(({ shadow, ...path }, index) =>
          shadow ? <ShadowedPath key={index} shadow={shadow} {...path} /> : <path key={index} {...path} />,
        )}
      </g>
    </svg>
  );
});
