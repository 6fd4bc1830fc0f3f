import type { ReactNode } from 'react';
import { ErrorBoundary } from '../../components/error/ErrorBoundary.tsx';
import { Icon } from '../../components/icons/Icon.tsx';
import './dragLayers.scss';

const DragLayerErrorRenderer = () => (
  <div className="DragLayerErrorRenderer">
    <div className="content">
      <Icon name="cross-small" /> An error occurred while dragging
    </div>
  </div>
);

/** A layer that fails to draw leaves the drag running, and the drop still counts. */
export const DragLayerBoundary = ({ className, children }: { className: string; children: ReactNode }) => (
  <div className={className}>
    <ErrorBoundary ErrorRenderer={DragLayerErrorRenderer}>{children}</ErrorBoundary>
  </div>
);
