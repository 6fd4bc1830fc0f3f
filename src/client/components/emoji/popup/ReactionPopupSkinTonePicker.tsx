/*
 * Lets the user choose the skin tone in which emojis are shown and sent. Folded up it is one
 * button in the current tone; a press spreads it into one button for each tone, and the next press
 * or an outside click folds it again. The choice goes into the user's settings, from where the
 * selector brings it back.
 */
import { useState } from 'react';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { OutsideClickManager } from '../../popupPanel/OutsideClickManager.tsx';
import { getEmojiData } from '../emojiDataUtil.ts';
import { ReactionPopupEmojiButton } from './ReactionPopupEmojiButton.tsx';
import { setSkinTone } from './reactionPopupActions.ts';
import { SKIN_TONE_EMOJI_CODE } from './reactionPopupConstants.ts';
import { getSkinTone } from './reactionPopupSelector.ts';
import { getCompleteEmojiCode, getEmojiDataForCode, getSkinToneCodes } from './reactionPopupUtil.ts';

export function ReactionPopupSkinTonePicker() {
  const dispatch = useAppDispatch();
  const emojiData = useAppSelector(getEmojiData);
  const skinTone = useAppSelector(getSkinTone);
  const [isSpread, setIsSpread] = useState(false);
  const sample = getEmojiDataForCode(emojiData, SKIN_TONE_EMOJI_CODE);
  // Until the emoji data hold the sample there is nothing to show the tones on. The hooks stand
  // above this return because React needs them in the same order at every draw.
  if (!sample) return null;

  function handleClick(tone: string) {
    // The folded button passes the current tone, so the press that opens the choice saves nothing.
    if (tone !== skinTone) dispatch(setSkinTone(tone));
    setIsSpread(!isSpread);
  }

  // The choice without a tone has no record of its own and takes the fallback name.
  const getToneName = (tone: string) => getEmojiDataForCode(emojiData, tone)?.name ?? 'no skin tone';

  return (
    <OutsideClickManager visible={isSpread} closePopup={() => setIsSpread(false)}>
      <div className="ReactionPopupSkinTonePicker">
        {(isSpread ? ['', ...getSkinToneCodes(emojiData)] : [skinTone]).map((tone) => (
          <ReactionPopupEmojiButton
            key={tone}
            className={isSpread ? undefined : 'select-tone-button'}
            emojiCode={getCompleteEmojiCode(sample, tone)}
            label={isSpread ? getToneName(tone) : 'Change skin tone'}
            selected={isSpread ? tone === skinTone : undefined}
            onClick={() => handleClick(tone)}
          />
        ))}
      </div>
    </OutsideClickManager>
  );
}
