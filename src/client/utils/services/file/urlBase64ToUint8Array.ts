import { decodeBase64 } from '../../dataUriUtils.ts';

/** Null for a text that is not Base64 in the alphabet for addresses. The padding may be missing. */
export const urlBase64ToUint8Array = (text: string) => decodeBase64(text.replaceAll('-', '+').replaceAll('_', '/'));
