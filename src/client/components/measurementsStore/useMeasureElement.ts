import { type RefObject, useLayoutEffect } from 'react';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { deepEqual } from '#common/utils/equality.ts';
import { useZoomContext } from '../../canvas/zoom/zoomContext.ts';
import { getPendingViews } from '../../routing/pendingViews.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { useUpdatedRef } from '../../utils/react/useUpdatedRef.ts';
import { WORKSPACE_SECTIONS, type WorkspaceSection } from '../../workspace/workspaceConstants.ts';
import { checkCollisions } from '../collision/checkCollisions.ts';
import { useMeasurementsDispatch } from './MeasurementsProvider.tsx';
import { measureElementNode } from './measureElementNode.ts';
import { measurementsRemove, measurementsSet } from './measurementsActions.ts';
import { measurementsRegistry } from './measurementsRegistry.ts';
import { observeForMeasuring, requestMeasuring } from './measuringObserver.ts';
import { syncedMeasurements } from './syncedMeasurements.ts';

type MeasuredView = {
  elementId: string;
  element: ImQVElement;
  gridSize: number;
  boardSection?: WorkspaceSection;
  /** While false, the last measurement stands. */
  shouldMeasure?: boolean;
};

/** Keeps the element's entry in the measurements store in step with the node, until its last view goes. */
export function useMeasureElement(nodeRef: RefObject<HTMLElement | null>, view: MeasuredView) {
  const { elementId: id, element, gridSize, boardSection, shouldMeasure = true } = view;
  const dispatch = useMeasurementsDispatch();
  const appDispatch = useAppDispatch();
  const latest = useUpdatedRef({ ...view, ...useZoomContext(), shouldMeasure });

  useLayoutEffect(() => {
    const node = nodeRef.current;
    if (!node) return undefined;

    const stopObserving = observeForMeasuring(node, () => {
      const { element, gridSize, boardSection = WORKSPACE_SECTIONS.CANVAS, ...current } = latest.current;
      // A column that is showing a drop place has not grown yet: its neighbours make way at the drop.
      if (!current.shouldMeasure || node.querySelector('.ListDropPreview')) return;

      const zoom = { scale: current.getContextZoomScale(), translation: current.getContextZoomTranslationPx() };
      const measurement = measureElementNode({ id, element, node, gridSize, zoom, workspaceSection: boardSection });
      const previous = syncedMeasurements[id];
      // What has become another type has no size while the code of its new view is on its way.
      const isPending = previous?.height && !measurement.height && getPendingViews();
      if (isPending || deepEqual(measurement, previous)) return;

      dispatch(measurementsSet(id, measurement));
      if (boardSection === WORKSPACE_SECTIONS.CANVAS)
        appDispatch(checkCollisions({ elementId: id, previousSize: previous, newSize: measurement }));
    });
    measurementsRegistry.registerElement(id, node);

    return () => {
      stopObserving();
      measurementsRegistry.removeElement(id, node);
      const wasLastView = measurementsRegistry.getElementReferenceCount(id) === 0;
      if (wasLastView && syncedMeasurements[id]) dispatch(measurementsRemove(id));
    };
  }, [id, nodeRef, latest, dispatch, appDispatch]);

  // Each of these can move the node without resizing it.
  useLayoutEffect(() => {
    if (nodeRef.current && shouldMeasure) requestMeasuring(nodeRef.current);
  }, [nodeRef, shouldMeasure, element, gridSize, boardSection]);
}
