import { getClientConfig } from '../getClientConfig.ts';
import { createMediaService } from './createMediaService.ts';
import { requestWithSession } from './http/http.ts';

export const mediaService = createMediaService(({ url, ...options }) =>
  requestWithSession({ ...options, url: `${getClientConfig().mediaServer?.apiUrl}/${url}` }),
);
