import { getCurrentUserToken, removeCurrentUserToken, setCurrentUserToken } from '#client/auth/authService.ts';
import type { HostMessages } from '../host/hostTypes.ts';

/** Keeps the window's token where the shell's own requests look for it. In the shell that is memory alone. */
export function createQvTokenManager(messages: HostMessages) {
  messages.on('qv-token', (token) => {
    if (typeof token === 'string') setCurrentUserToken(token);
    else removeCurrentUserToken();
  });
  return { getQvToken: getCurrentUserToken };
}
