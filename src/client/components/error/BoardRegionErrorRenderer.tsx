/*
 * Fits the default error view to a region of a board: the text for copying names the region and
 * the board, and a list tells the user what else to write to support.
 */
import { getDefaultErrorDetails } from './DefaultErrorFurtherDetails.tsx';
import { DefaultErrorRenderer } from './DefaultErrorRenderer.tsx';

export type BoardRegion = { currentBoardId: string };

/**
 * `regionName` is not part of `BoardRegion`, so whoever uses this as a boundary's renderer has to
 * supply it.
 */
type Failure = BoardRegion & { regionName: string; error?: unknown };

/**
 * The timestamp, in UTC, is that of building the text, so a later draw moves it on.
 */
const getErrorDetails = ({ regionName, currentBoardId, error }: Failure) =>
  [
    `The ${regionName} for board "${currentBoardId}" could not be rendered.`,
    '',
    `Timestamp: ${new Date().toISOString()}`,
    getDefaultErrorDetails({ error }),
  ].join('\n');

/** Stands in the place of a board's canvas or inbox that could not be drawn. */
export const BoardRegionErrorRenderer = (props: Failure & { className: string; heading: string }) => (
  <DefaultErrorRenderer<Failure>
    {...props}
    getErrorDetails={getErrorDetails}
    furtherDetails={
      <ul>
        <li>What you were doing when the issue occurred</li>
        <li>If this error happens to all boards or just this board</li>
        <li>Any other details that you think will help</li>
        <li>Please also paste in the error below:</li>
      </ul>
    }
  />
);
