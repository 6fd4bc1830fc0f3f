import type { EmojiRecord } from '#common/reactions/emoji.ts';
import { CmsEntityId } from '../../cms/cmsConstants.ts';
import { getCmsData } from '../../cms/cmsSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { AsyncResourceType } from '../../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { getAsyncResourceEntityState } from '../../utils/services/http/asyncResource/asyncResourceSelector.ts';

const NO_EMOJI: EmojiRecord[] = [];

export function getEmojiData(state: RootState): EmojiRecord[] {
  const data = getCmsData(CmsEntityId.EMOJI)(state);
  return Array.isArray(data) ? data : NO_EMOJI;
}

export const getEmojiResource = (state: RootState) =>
  getAsyncResourceEntityState(state, AsyncResourceType.cms, CmsEntityId.EMOJI);
