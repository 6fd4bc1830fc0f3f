import { isThumb } from '#common/media/isThumb.ts';
import type { UserImage } from '#common/users/userModel.ts';
import { badRequest } from '../../http/refusals.ts';
import { anyFields, contentText, optional, record } from '../../parsers.ts';

export function parseAddress(value: unknown) {
  const address = contentText(value);
  if (URL.parse(address)?.protocol === 'data:' && !isThumb(address)) throw badRequest('Pictures are uploaded.');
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
