/*
 * Shows the activity on one comment, with names while it is selected. Nothing is drawn, and no
 * visibility watched, as long as the selector finds no entry.
 */
import { useState } from 'react';
import { useAppSelector } from '../../store/storeHooks.ts';
import { ActivityIndicator } from './ActivityIndicator.tsx';
import { individualCommentActivitySelector } from './boardActivitySelector.ts';

export function CommentActivityIndicator({ _id, isSelected }: { _id: string; isSelected: boolean }) {
  const [getActivity] = useState(individualCommentActivitySelector);
  const activity = useAppSelector((state) => getActivity(state, { _id }));
  return activity && <ActivityIndicator id={_id} activity={activity} toggleVal={isSelected} />;
}
