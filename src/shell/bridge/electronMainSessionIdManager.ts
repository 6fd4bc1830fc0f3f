/*
 * Answers the window's synchronous question for the session id with the shell's own.
 */
import { getSessionId } from '#client/device/deviceSessionService.ts';
import type { HostMessages } from '../host/hostTypes.ts';

export function electronMainSessionIdManager(messages: HostMessages) {
  messages.answerSync('sync-request-session-id', getSessionId);
}
