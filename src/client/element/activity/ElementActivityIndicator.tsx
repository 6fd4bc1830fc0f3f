/*
 * Shows the activity on one element, with names while it is selected. Without an entry the
 * indicator is not mounted, so nothing can be marked as seen.
 */
import { useState } from 'react';
import { useAppSelector } from '../../store/storeHooks.ts';
import { ActivityIndicator } from './ActivityIndicator.tsx';
import { individualElementActivitySelector } from './boardActivitySelector.ts';

export function ElementActivityIndicator({ elementId, isSelected }: { elementId: string; isSelected: boolean }) {
  const [getActivity] = useState(individualElementActivitySelector);
  const activity = useAppSelector((state) => getActivity(state, { elementId }));
  return activity && <ActivityIndicator id={elementId} activity={activity} toggleVal={isSelected} />;
}
