import { type ReactNode, useEffect, useLayoutEffect, useMemo, useState } from 'react';
import { notePendingView } from '../routing/pendingViews.ts';
import { useUpdatedRef } from '../utils/react/useUpdatedRef.ts';

type OrchestratedListProps = {
  childElementIds: readonly string[];
  initialRenderSize: number;
  renderIncrement?: number;
  /** Children that join a finished list come in batches too, instead of all at once. */
  batchRenderAdditionalContent?: boolean;
  onOrchestrationStart?: () => void;
  beforeRenderBatch?: () => void;
  onOrchestrationEnd?: () => void;
  children: (idsToDraw: readonly string[], listSize: number) => ReactNode;
};

const DEFAULT_RENDER_INCREMENT = 20;

/** Hands over the first children at once and the others frame by frame, so that a long list holds up no board. */
export function OrchestratedList(props: OrchestratedListProps) {
  const { childElementIds, renderIncrement = DEFAULT_RENDER_INCREMENT } = props;
  const latest = useUpdatedRef(props);
  const [drawnCount, setDrawnCount] = useState(props.initialRenderSize);
  const isDone = drawnCount >= childElementIds.length;

  useEffect(() => {
    const { onOrchestrationStart, onOrchestrationEnd, batchRenderAdditionalContent } = latest.current;
    if (!isDone) return void onOrchestrationStart?.();
    onOrchestrationEnd?.();
    if (!batchRenderAdditionalContent) setDrawnCount(Infinity);
  }, [isDone, latest]);

  useEffect(() => {
    if (isDone) return undefined;
    const frame = requestAnimationFrame(() => {
      latest.current.beforeRenderBatch?.();
      setDrawnCount(drawnCount + renderIncrement);
    });
    return () => cancelAnimationFrame(frame);
  }, [isDone, drawnCount, renderIncrement, latest]);

  // An unfinished list counts as a view whose code is loading: its height is yet to come.
  useLayoutEffect(() => (isDone ? undefined : notePendingView()), [isDone]);

  const idsToDraw = useMemo(() => childElementIds.slice(0, drawnCount), [childElementIds, drawnCount]);
  return props.children(idsToDraw, childElementIds.length);
}
