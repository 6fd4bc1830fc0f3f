import { uniq } from 'es-toolkit';
import { getEmojiText } from '#common/reactions/emoji.ts';
import type { Reaction } from '#common/reactions/reactionModel.ts';
import { asObject, prop } from '#common/utils/immutableHelper.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';

const isReaction = (value: unknown): value is Reaction =>
  typeof prop('userId', value) === 'string' && typeof prop('emojiCode', value) === 'string';

/** Reads stored reactions with care: anybody who may write can put anything into an element's content. */
export function readReactions(stored: unknown) {
  const list = asObject<unknown>(stored);
  return Array.isArray(list) ? list.filter(isReaction) : [];
}

const reactionMatches = (userId: string, emojiCode: string) => (reaction: Reaction) =>
  reaction.userId === userId && reaction.emojiCode === emojiCode;

type ReactionToggle = { existingReactionState: Reaction[]; emojiCode: string; userId: string };

/** Takes the user's emoji away, or adds it at the end. */
export function createReactionState({ existingReactionState, emojiCode, userId }: ReactionToggle): Reaction[] {
  const isOwn = reactionMatches(userId, emojiCode);
  return existingReactionState.some(isOwn)
    ? existingReactionState.filter((reaction) => !isOwn(reaction))
    : [...existingReactionState, { emojiCode, userId, timestamp: getCurrentTime() }];
}

const getRank = (emojiCode: string) => (/^[1-9]\d*$/.test(emojiCode) ? Number(emojiCode) : Number.MAX_SAFE_INTEGER);

/** One group for each emoji that can be drawn: codes of digits alone first, the others as they were first used. */
export function getUniqueReactions(reactions: Reaction[]) {
  const codes = uniq(reactions.map(({ emojiCode }) => emojiCode)).filter((code) => getEmojiText(code));
  return codes
    .sort((a, b) => getRank(a) - getRank(b))
    .map((emojiCode) => ({
      emojiCode,
      userIds: reactions.filter((reaction) => reaction.emojiCode === emojiCode).map(({ userId }) => userId),
    }));
}
