import { ElementUpdateType } from '../elements/elementConstants.ts';
import { propIn } from '../utils/immutableHelper.ts';
import { getCurrentTime } from '../utils/timeUtil.ts';

export const isReactionUpdate = (updateType: string | undefined) =>
  updateType === ElementUpdateType.REACTION || updateType === ElementUpdateType.TOGGLE_REACTION;

/**
 * The change is made to the list as it stands, never to the one that somebody reacted to: of two people who react at
 * once, one would be lost.
 */
export function applyReaction(stored: unknown, updateType: string | undefined, userId: string, emojiCode: string) {
  const reactions: unknown[] = Array.isArray(stored) ? stored : [];
  const isSame = (reaction: unknown) =>
    propIn(['userId'], reaction) === userId && propIn(['emojiCode'], reaction) === emojiCode;

  if (updateType === ElementUpdateType.TOGGLE_REACTION) return reactions.filter((reaction) => !isSame(reaction));
  return reactions.some(isSame) ? reactions : [...reactions, { userId, emojiCode, timestamp: getCurrentTime() }];
}
