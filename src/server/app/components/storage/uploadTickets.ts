import { HOUR, SECOND } from '#common/utils/timeUtil.ts';
import type { Signer } from '../sessions/signer.ts';
import type { NewFile } from './fileStorage.ts';

const TICKET_LIFETIME = HOUR;

/** A ticket lets its bearer begin the upload of one file, of just that type and size. */
export const createUploadTickets = (signer: Signer) => ({
  issue: (file: NewFile) => signer.sign('upload', { file, exp: Math.floor((Date.now() + TICKET_LIFETIME) / SECOND) }),
  read: async (ticket: string) => (await signer.verify<{ file: NewFile }>('upload', ticket))?.file,
});
