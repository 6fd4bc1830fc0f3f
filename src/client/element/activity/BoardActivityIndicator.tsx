/*
 * Puts a badge with a number or "New" on a board's tile. The activity is looked up through the
 * element, so an alias finds its board's sum, while `elementId`, the tile's own id, is what gets
 * marked as seen.
 */
import { useRef, useState } from 'react';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { individualBoardActivitySelector } from './boardActivitySelector.ts';
import {
  ELEMENT_ACTIVITY_TYPES,
  ELEMENT_INDICATOR_TYPES,
  type ElementActivityEntry,
  type ElementIndicatorType,
} from './elementActivityTypes.ts';
import { TextActivityIndicator } from './TextActivityIndicator.tsx';
import { useMarkAsSeenInView } from './useMarkAsSeenInView.ts';

type BoardActivityIndicatorProps = { elementId: string; element: ImQVElement; indicatorType?: ElementIndicatorType };

/**
 * CHANGE with a count of 4 gives "4". Types other than these three give no text, which leaves an
 * empty badge.
 */
function getActivityText({ type, changeCount }: ElementActivityEntry) {
  if (type === ELEMENT_ACTIVITY_TYPES.CHANGE) return changeCount;
  return type === ELEMENT_ACTIVITY_TYPES.ADD || type === ELEMENT_ACTIVITY_TYPES.SHARE ? 'New' : undefined;
}

/**
 * A component of its own, so that its ref is filled when the visibility hook's effect first runs.
 * That effect does not run again when a mark appears later.
 */
function Badge(props: BoardActivityIndicatorProps & { activity: ElementActivityEntry }) {
  const { elementId, activity, indicatorType = ELEMENT_INDICATOR_TYPES.UNSEEN_CHANGES } = props;
  const badgeRef = useRef<HTMLDivElement>(null);
  useMarkAsSeenInView(badgeRef, elementId, activity);

  return (
    <TextActivityIndicator ref={badgeRef} className={classNames('BoardActivityIndicator', indicatorType)}>
      {getActivityText(activity)}
    </TextActivityIndicator>
  );
}

/** What is new in a board and below it. An alias shows the badge of its board. */
export function BoardActivityIndicator(props: BoardActivityIndicatorProps) {
  // React calls the factory once and keeps the selector it returns, so the memory of the last
  // result survives redraws.
  const [getActivity] = useState(individualBoardActivitySelector);
  const activity = useAppSelector((state) => getActivity(state, props));
  return activity && <Badge {...props} activity={activity} />;
}
