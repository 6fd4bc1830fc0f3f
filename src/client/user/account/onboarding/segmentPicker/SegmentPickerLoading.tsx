import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { Spinner } from '#client/components/loaders/Spinner.tsx';

export const SegmentPickerLoading = ({ hasFailed, onRetry }: { hasFailed: boolean; onRetry: () => void }) => (
  <div className="SegmentPicker loading">
    {hasFailed ? (
      <>
        <p role="alert">We couldn't load our questions. Try again, or skip them.</p>
        <StyledButton onClick={onRetry}>Try again</StyledButton>
      </>
    ) : (
      <Spinner />
    )}
  </div>
);
