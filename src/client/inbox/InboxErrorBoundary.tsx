import type { ReactNode } from 'react';
import { BoardRegionErrorBoundary } from '../components/error/BoardRegionErrorBoundary.tsx';
import { type BoardRegion, BoardRegionErrorRenderer } from '../components/error/BoardRegionErrorRenderer.tsx';

const InboxErrorRenderer = (props: BoardRegion & { error?: unknown }) => (
  <BoardRegionErrorRenderer
    {...props}
    className="InboxErrorRenderer"
    heading="Something went wrong in Unsorted Notes"
    regionName="inbox"
  />
);

export const InboxErrorBoundary = (props: BoardRegion & { children?: ReactNode }) => (
  <BoardRegionErrorBoundary {...props} regionName="inbox" ErrorRenderer={InboxErrorRenderer} />
);
