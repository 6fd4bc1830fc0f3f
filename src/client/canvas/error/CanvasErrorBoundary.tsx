import type { ReactNode } from 'react';
import { prop } from '#common/utils/immutableHelper.ts';
import { BoardRegionErrorBoundary } from '../../components/error/BoardRegionErrorBoundary.tsx';
import { type BoardRegion, BoardRegionErrorRenderer } from '../../components/error/BoardRegionErrorRenderer.tsx';

/** Browsers name these fields differently, and some have none. */
const readEither = (error: unknown, key: string, otherKey: string) =>
  prop(key, error) ?? prop(otherKey, error) ?? 'unknown';

const getSource = (error: unknown) => ({
  filename: readEither(error, 'sourceURL', 'fileName'),
  line: readEither(error, 'line', 'lineNumber'),
  column: readEither(error, 'column', 'columnNumber'),
});

const CanvasErrorRenderer = (props: BoardRegion & { error?: unknown }) => (
  <BoardRegionErrorRenderer
    {...props}
    className="CanvasErrorRenderer"
    heading="Something went wrong on the canvas"
    regionName="canvas"
  />
);

export const CanvasErrorBoundary = (props: BoardRegion & { children?: ReactNode }) => (
  <BoardRegionErrorBoundary
    {...props}
    regionName="canvas"
    ErrorRenderer={CanvasErrorRenderer}
    getFurtherDetails={getSource}
  />
);
