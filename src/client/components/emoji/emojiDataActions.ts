import { EMOJI_DATA_PATH } from '#common/reactions/emoji.ts';
import { CmsEntityId } from '../../cms/cmsConstants.ts';
import { getClientConfig } from '../../utils/getClientConfig.ts';
import { asyncResource } from '../../utils/services/http/asyncResource/asyncResource.ts';
import { AsyncResourceType } from '../../utils/services/http/asyncResource/asyncResourceConstants.ts';

async function requestEmojiData(): Promise<unknown> {
  const response = await fetch(`${getClientConfig().apiRoot ?? ''}${EMOJI_DATA_PATH}`);
  if (!response.ok) throw new Error(`The emoji data could not be fetched: ${response.status}`);
  return response.json();
}

export const fetchEmojiData = () => asyncResource(AsyncResourceType.cms, CmsEntityId.EMOJI)(requestEmojiData);
