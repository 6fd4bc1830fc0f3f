import { random } from 'es-toolkit';
import { useEffect, useRef } from 'react';
import { getWorkspaceLoadIdleTime } from '#client/app/initialisation/initialisationSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import {
  selectHasSocketLostConnection,
  selectIsSocketConnected,
} from '#client/utils/socket/socketConnectionSelector.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import {
  offerElement,
  releaseElements,
  repeatSelection,
  selectOnlyElements,
} from '../../selection/selectionActions.ts';
import { getCurrentBoardShownIds } from '../../selectors/currentBoardSelector.ts';
import type { ElementModalProps } from '../elementModalSelector.ts';

/** The pause is much longer than a message takes, and differs much from one person to the next. */
const [MIN_PAUSE, MAX_PAUSE] = [SECOND, 3 * SECOND];

/** The selection outlives the modal, so it must not take in what the board behind does not show. */
const isOnCurrentBoard = (state: RootState, elementId: string) => !!getCurrentBoardShownIds(state)?.includes(elementId);

/** Selects the element once, which tells the others on the board who has it open. It is taken from nobody. */
export function useElementModalSelectionSynchroniser({
  elementId,
  isElementSelected,
  isRemotelyActive,
}: ElementModalProps) {
  const dispatch = useAppDispatch();
  const isReady = useAppSelector(
    (state) =>
      !isRemotelyActive &&
      selectIsSocketConnected(state) &&
      getWorkspaceLoadIdleTime(state) > 0 &&
      isOnCurrentBoard(state, elementId),
  );
  const handledId = useRef<string>(undefined);
  const shownId = useRef(elementId);
  const isCutOff = useAppSelector(selectHasSocketLostConnection);
  // Two who select at the same time both give way. Without a pause they would go on like that for ever. After an outage,
  // this window learns only during the pause who is at work on the element by now.
  const needsPause = useRef(false);

  // An element is released when the next one is shown: else looking through images would gather them for the next key.
  useEffect(() => {
    if (shownId.current !== elementId) dispatch(releaseElements([shownId.current]));
    shownId.current = elementId;
    needsPause.current = false;
  }, [dispatch, elementId]);

  // On closing, the element stays selected here, and whoever waits for it elsewhere can go on at once.
  useEffect(() => () => dispatch(offerElement(shownId.current)), [dispatch]);

  useEffect(() => {
    if (isRemotelyActive) handledId.current = undefined;
    if (isRemotelyActive || isCutOff) needsPause.current = true;
    if (!isReady || handledId.current === elementId) return;

    function select() {
      handledId.current = elementId;
      // The others may have been told that it was let go of, when the modal was closed before.
      dispatch(isElementSelected ? repeatSelection([elementId]) : selectOnlyElements({ ids: [elementId] }));
    }
    if (!needsPause.current) return select();
    const timer = setTimeout(select, random(MIN_PAUSE, MAX_PAUSE));
    return () => clearTimeout(timer);
  }, [dispatch, isReady, elementId, isElementSelected, isRemotelyActive, isCutOff]);
}
