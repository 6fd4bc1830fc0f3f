export const SEND_INVITES_ROUTE = 'invite/send';
export const OUTBOX_ROUTE = 'outbox';
export const OUTBOX_PAGE = '/outbox';

/** Lies in the data folder. */
export const OUTBOX_KEY_FILE = 'outbox-key';

/** Opens the outbox, and keeps the key in the browser. */
export const getOutboxKeyPath = (key: string) => `${OUTBOX_PAGE}?key=${encodeURIComponent(key)}`;

export const MAX_INVITES_PER_REQUEST = 20;
export const MAX_INVITE_MESSAGE_LENGTH = 5000;

export type Mail = { id: number; to: string; subject: string; html: string; links: string[]; timestamp: number };

/** The mails, the newest first. */
export type OutboxResponse = { mails: Mail[] };
