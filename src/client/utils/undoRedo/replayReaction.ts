import { applyReaction } from '#common/reactions/applyReaction.ts';
import type { Reaction } from '#common/reactions/reactionModel.ts';

type ReactionUpdate = {
  changes?: object;
  reactionLatest?: { emojiCode: string; userId?: string };
  updateType?: string;
};

/** The same update for the list as others have left it. None when another window has taken the reaction back. */
export function replayReaction<Update extends ReactionUpdate>(update: Update, stored: unknown) {
  const { emojiCode = '', userId = '' } = update.reactionLatest ?? {};
  const current = Array.isArray(stored) ? stored : [];
  const reactions = applyReaction(current, update.updateType, userId, emojiCode) as Reaction[];
  return reactions.length === current.length ? [] : [{ ...update, changes: { reactions } }];
}
