import { useCallback, useEffect, useState } from 'react';
import type { UserChanges } from '#common/users/userModel.ts';
import { StyledButton } from '../../../../components/buttons/StyledButton.tsx';
import { Spinner } from '../../../../components/loaders/Spinner.tsx';
import { RouteModalRootAuthenticated } from '../../../../components/modal/RouteModalRootAuthenticated.tsx';
import { navigateToCurrentBoard } from '../../../../routing/navigationActions.ts';
import { useAppDispatch, useAppSelector } from '../../../../store/storeHooks.ts';
import { updateCurrentUser } from '../../../currentUserActions.ts';
import { currentUserHasSegment } from '../../../currentUserSelector.ts';
import { SegmentPicker } from './SegmentPicker.tsx';
import { SegmentPickerHeader } from './SegmentPickerHeader.tsx';
import { SKIPPED } from './segmentAnswers.ts';
import { fetchSegmentPickerData, selectSegmentPickerData } from './segmentService.ts';
import './SegmentPicker.scss';

function useSegmentPickerDataFetching() {
  const dispatch = useAppDispatch();
  const [hasFailed, setHasFailed] = useState(false);
  const fetchData = useCallback(() => {
    setHasFailed(false);
    dispatch(fetchSegmentPickerData()).catch(() => setHasFailed(true));
  }, [dispatch]);

  useEffect(fetchData, [fetchData]);
  return { data: useAppSelector(selectSegmentPickerData), hasFailed, retry: fetchData };
}

const FetchFailure = ({ onRetry }: { onRetry: () => void }) => (
  <>
    <p role="alert">We couldn’t load our questions. Try again, or skip them.</p>
    <StyledButton onClick={onRetry}>Try again</StyledButton>
  </>
);

export function SegmentPickerModalRoot() {
  const dispatch = useAppDispatch();
  const hasSegment = useAppSelector(currentUserHasSegment);
  const { data, hasFailed, retry } = useSegmentPickerDataFetching();

  function finish(changes?: UserChanges) {
    if (changes) dispatch(updateCurrentUser({ changes, personal: true }));
    // In place, or going back would ask the questions again.
    dispatch(navigateToCurrentBoard({ replaceUrl: true }));
  }
  const skip = () => finish(hasSegment ? undefined : SKIPPED);

  return (
    <RouteModalRootAuthenticated
      className="SegmentPickerModal"
      modalName="segment-picker"
      label="Welcome"
      close={skip}
      hideClose
    >
      {data ? (
        <SegmentPicker data={data} onSubmit={finish} onSkip={skip} />
      ) : (
        <>
          <SegmentPickerHeader stepNumber={1} onSkip={skip} />
          <div className="SegmentPicker loading">{hasFailed ? <FetchFailure onRetry={retry} /> : <Spinner />}</div>
        </>
      )}
    </RouteModalRootAuthenticated>
  );
}
