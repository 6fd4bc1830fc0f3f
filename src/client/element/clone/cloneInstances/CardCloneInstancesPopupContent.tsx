import { type ReactNode, useCallback, useEffect } from 'react';
import { Spinner } from '#client/components/loaders/Spinner.tsx';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { describeFailure } from '#client/utils/errorUtil.ts';
import { ignoreFetchFailure } from '#client/utils/services/http/asyncResource/asyncResource.ts';
import { useRetryOnceConnected } from '#client/utils/socket/useRetryOnceConnected.ts';
import { fetchCloneInstances } from '../cloneInstancesActions.ts';
import { CLONE_INSTANCES_UI_MODES as MODES } from '../cloneInstancesConstants.ts';
import {
  cloneInstancesModeSelector,
  cloneInstancesStateSelector,
  getCloneInstancesFetchError,
} from '../cloneInstancesSelector.ts';
import { CardCloneInstancesPopupContentMultiBoards } from './CardCloneInstancesPopupContentMultiBoards.tsx';

const Info = ({ className, children }: { className?: string; children: ReactNode }) => (
  <div className={classNames('CardCloneInstancesPopupContentInfo', className)}>{children}</div>
);

/** Shows where the other instances of a note are. It asks anew each time it is shown. */
export function CardCloneInstancesPopupContent({ elementId }: { elementId: string }) {
  const dispatch = useAppDispatch();
  const mode = useAppSelector((state) => cloneInstancesModeSelector(state, { elementId }));
  const instances = useAppSelector((state) => cloneInstancesStateSelector(state, { elementId }));
  const error = useAppSelector((state) => getCloneInstancesFetchError(state, { elementId }));
  const count = instances?.reachableInstanceCount;

  const load = useCallback(() => {
    dispatch(fetchCloneInstances({ elementId, checkCloneProps: true })).catch(ignoreFetchFailure);
  }, [dispatch, elementId]);
  useEffect(load, [load]);
  useRetryOnceConnected(mode === MODES.ERROR, load);

  switch (mode) {
    case MODES.LOADING:
      return (
        <div className="CardCloneInstancesPopupContentLoading">
          <Spinner />
        </div>
      );
    case MODES.ERROR:
      return (
        <Info className="error">{describeFailure(error, 'Something went wrong while fetching synced cards')}</Info>
      );
    case MODES.NO_CLONES:
      return <Info>All other synced cards have now been removed</Info>;
    case MODES.CURRENT_BOARD_ONLY:
      return (
        <Info className="current-board-only">
          There {count === 1 ? 'is' : 'are'}&nbsp;{count} synced copies on the current board
        </Info>
      );
    case MODES.PRIVATE_BOARDS:
      return <Info>All other synced copies are on private boards</Info>;
    case MODES.MANY_BOARDS:
      return <CardCloneInstancesPopupContentMultiBoards boardIds={instances?.reachableInstanceBoardIds ?? []} />;
    default:
      return <Info className="error">Invalid state</Info>;
  }
}
