import { getClientConfig } from '../getClientConfig.ts';
import { createMediaService } from './createMediaService.ts';
import { sharedClient } from './http/http.ts';

export const mediaService = createMediaService(({ url, ...options }) =>
  sharedClient.request({ ...options, url: `${getClientConfig().mediaServer?.apiUrl}/${url}` }),
);
