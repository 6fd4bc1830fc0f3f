import { HttpError } from './HttpError.ts';
import type { HttpResponse } from './httpTypes.ts';

const CHALLENGE_STATUS = 202;

/** A firewall on the way answers 202 in place of the data. We cannot solve its challenge, so the request has failed. */
export function responseChallengeInterceptor<Body>(response: HttpResponse<Body>) {
  if (response.status !== CHALLENGE_STATUS) return response;

  const message = 'Request failed due to Firewall challenge.  Unable to respond';
  throw new HttpError(message, String(response.status), response.config, response);
}
