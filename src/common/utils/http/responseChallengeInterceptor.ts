import { HttpError } from './HttpError.ts';
import type { HttpResponse } from './httpTypes.ts';

const CHALLENGE_STATUS = 202;

export const isChallenge = (response: HttpResponse | undefined) => response?.status === CHALLENGE_STATUS;

/** A firewall on the way answers 202 in place of the data. A repeat with a fresh token may get through it. */
export function responseChallengeInterceptor<Body>(response: HttpResponse<Body>, canRespond: boolean) {
  if (!isChallenge(response)) return response;

  const message = `Request failed due to Firewall challenge${canRespond ? '' : '.  Unable to respond'}`;
  throw new HttpError(message, String(response.status), response.config, response);
}
