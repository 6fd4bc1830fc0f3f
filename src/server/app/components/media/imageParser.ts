import type { UserImage } from '#common/users/userModel.ts';
import { badRequest } from '../../http/refusals.ts';
import { anyFields, contentText, optional, record } from '../../parsers.ts';

/**
 * Few bytes of a written-out picture can unpack, or repeat a shape, until no window that shows it answers any more. Only the
 * service's own thumbs are written out.
 */
export function parseAddress(value: unknown) {
  const address = contentText(value);
  const isWrittenOut = URL.parse(address)?.protocol === 'data:';
  if (isWrittenOut && !/^data:image\/png;base64,.{0,1000}$/.test(address)) throw badRequest('Pictures are uploaded.');
  return address;
}

const parseAddresses = record({
  thumb: optional(parseAddress),
  small: optional(parseAddress),
  regular: optional(parseAddress),
  large: optional(parseAddress),
  huge: optional(parseAddress),
  original: optional(parseAddress),
});

/** Keeps what else is known of a picture. Every window that shows it reads its addresses. */
export function parseImage(value: unknown): UserImage {
  parseAddresses(value);
  return anyFields(value);
}
