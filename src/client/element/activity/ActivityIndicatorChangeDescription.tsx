/*
 * Words an activity as a phrase around the list of names, such as "Added by" before it or
 * "commented" after it.
 */
import { formatNameList } from '#common/utils/stringUtil.ts';
import type { ElementActivityType } from './elementActivityTypes.ts';

type Wording = { before?: string; after?: string };

/**
 * The spaces belong to the strings, because JSX drops the line breaks between the parts. UPDATE
 * and COMPLETE have no entry and fall back to "Updated by".
 */
const WORDINGS: Partial<Record<ElementActivityType, Wording>> = {
  ADD: { before: 'Added by ' },
  SHARE: { before: 'Shared by ' },
  MENTION: { before: 'Mentioned by ' },
  COMMENT: { after: ' commented' },
  CHANGE: { after: ' changed' },
  REACTION: { after: ' reacted' },
};

type DescriptionProps = { activityType: ElementActivityType; activityUserNames: readonly string[] };

export function ActivityIndicatorChangeDescription({ activityType, activityUserNames }: DescriptionProps) {
  const { before, after }: Wording = WORDINGS[activityType] ?? { before: 'Updated by ' };
  return (
    <span className="ActivityIndicatorChangeDescription">
      {before}
      <b>{formatNameList(activityUserNames)}</b>
      {after}
    </span>
  );
}
