import type { EmojiRecord } from '#common/reactions/emoji.ts';
import { CmsEntityId } from '../../cms/cmsConstants.ts';
import { getCmsData } from '../../cms/cmsSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';

const NO_EMOJI: EmojiRecord[] = [];

export function getEmojiData(state: RootState): EmojiRecord[] {
  const data = getCmsData(CmsEntityId.EMOJI)(state);
  return Array.isArray(data) ? data : NO_EMOJI;
}
