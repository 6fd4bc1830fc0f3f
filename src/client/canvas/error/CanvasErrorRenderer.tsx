import { getDefaultErrorDetails } from '../../components/error/DefaultErrorFurtherDetails.tsx';
import { DefaultErrorRenderer } from '../../components/error/DefaultErrorRenderer.tsx';

export type CanvasRegion = { currentBoardId: string };

type CanvasErrorProps = CanvasRegion & { error?: unknown };

const getErrorDetails = ({ currentBoardId, error }: CanvasErrorProps) =>
  [
    `The canvas for board "${currentBoardId}" could not be rendered.`,
    '',
    `Timestamp: ${new Date().toISOString()}`,
    getDefaultErrorDetails({ error }),
  ].join('\n');

export const CanvasErrorRenderer = ({ currentBoardId, error }: CanvasErrorProps) => (
  <DefaultErrorRenderer<CanvasRegion>
    className="CanvasErrorRenderer"
    heading="Something went wrong on the canvas"
    currentBoardId={currentBoardId}
    error={error}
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
