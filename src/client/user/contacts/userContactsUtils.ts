import { prop } from '#common/utils/immutableHelper.ts';

/** The user that an entry of an address book is, where the service knows one. */
export const getQuorvineUserId = prop<string>('userId');

/** A user of this application, as opposed to an entry of an address book. */
export const isConnectedContact = (contact: object) => !prop('contactType', contact);
