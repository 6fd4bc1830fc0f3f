/*
 * Draws one line of the emoji picker at a pixel offset that `getEmojisRowData` has worked out:
 * either a section's title or a run of emoji buttons. The skin tone and the user's own reactions
 * are applied only here, and a press hands the plain record to `onPick`.
 */
import { memo } from 'react';
import { classNames } from '#client/utils/classNames.ts';
import type { EmojiRecord } from '#common/reactions/emoji.ts';
import { ReactionPopupEmojiButton } from './ReactionPopupEmojiButton.tsx';
import { ROW_HEIGHT } from './reactionPopupConstants.ts';
import { getCompleteEmojiCode, type PickerRow } from './reactionPopupUtil.ts';

type ReactionPopupRowProps = {
  row: PickerRow;
  skinTone: string;
  /** The emojis with which the user has reacted already. */
  selectedCodes: string[];
  /**
   * Like `row` and `selectedCodes`, it has to keep its identity between draws, or the shallow
   * comparison of `memo` fails and the row is drawn again.
   */
  onPick: (emoji: EmojiRecord) => void;
};

/** Memoised, since every scrolled row draws the list anew. */
export const ReactionPopupRow = memo(function ReactionPopupRow(props: ReactionPopupRowProps) {
  const { row, skinTone, selectedCodes, onPick } = props;

  return (
    <div
      className={classNames('emoji-list-row', row.emojis ? 'emojis' : 'title', { first: row.top === 0 })}
      style={{ top: row.top, height: ROW_HEIGHT }}
    >
      {row.emojis?.map((emoji) => {
        // The tone goes in before the comparison, so an emoji given in one tone is not marked
        // while another tone is set.
        const emojiCode = getCompleteEmojiCode(emoji, skinTone);
        return (
          <ReactionPopupEmojiButton
            key={emoji.unified}
            emojiCode={emojiCode}
            label={emoji.name}
            selected={selectedCodes.includes(emojiCode)}
            onClick={() => onPick(emoji)}
          />
        );
      }) ?? <h3>{row.section}</h3>}
    </div>
  );
});
