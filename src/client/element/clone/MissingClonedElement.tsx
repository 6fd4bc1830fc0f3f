import { useEffect, useState } from 'react';
import { getLinkTo } from '#common/elements/utils/elementPropertyUtils.ts';
import { Spinner } from '../../components/loaders/Spinner.tsx';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';
import { AsyncResourceType } from '../../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { getIsAsyncResourceEntityFetching } from '../../utils/services/http/asyncResource/asyncResourceSelector.ts';
import { ElementSheet } from '../ElementSheet.tsx';
import { fetchElements } from '../elementService.ts';
import type { ElementViewProps } from '../elementViewTypes.ts';
import './MissingClonedElement.scss';

const isBeingFetched = (state: RootState, elementId?: string | null) =>
  getIsAsyncResourceEntityFetching(state, AsyncResourceType.elements, elementId);

/** Asks for the original. It is still drawn after the answer only if that failed or the original is gone for good. */
export function MissingClonedElement(props: ElementViewProps) {
  const originalId = getLinkTo(props.element);
  const { dispatch, getState } = useAppStore();
  const [hasAsked, setHasAsked] = useState(false);
  const isFetching = useAppSelector((state) => isBeingFetched(state, originalId));

  useEffect(() => {
    // The original is fetched by force: it is not there, however fresh its last fetch. All clones share one request.
    if (originalId && !isBeingFetched(getState(), originalId))
      dispatch(fetchElements({ elementIds: [originalId], force: true })).catch(ignoreFetchFailure);
    setHasAsked(true);
  }, [originalId, dispatch, getState]);

  // The view is a sheet like any other, so that it can be selected, moved and deleted.
  const isError = hasAsked && !isFetching;
  return (
    <ElementSheet {...props} baseClass={isError ? 'ErrorClonedElement' : 'MissingClonedElement'}>
      {isError ? 'Error loading clone' : <Spinner />}
    </ElementSheet>
  );
}
