import { EMOJI_DATA_PATH } from '#common/reactions/emoji.ts';
import { createNetworkError } from '#common/utils/http/HttpError.ts';
import { CmsEntityId } from '../../cms/cmsConstants.ts';
import { getClientConfig } from '../../utils/getClientConfig.ts';
import { asyncResource } from '../../utils/services/http/asyncResource/asyncResource.ts';
import { AsyncResourceType } from '../../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { sendRequest } from '../../utils/services/http/sendRequest.ts';

async function requestEmojiData(): Promise<unknown> {
  const url = `${getClientConfig().apiRoot ?? ''}${EMOJI_DATA_PATH}`;
  const { data } = await sendRequest({ url });
  // The portal of a hotel's network answers everything with its own page.
  if (!Array.isArray(data)) throw createNetworkError({ url });
  return data;
}

export const fetchEmojiData = () => asyncResource(AsyncResourceType.cms, CmsEntityId.EMOJI)(requestEmojiData);
