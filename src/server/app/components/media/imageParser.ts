import type { UserImage } from '#common/users/userModel.ts';
import { anyFields, contentText, optional, record } from '../../parsers.ts';

const parseAddresses = record({
  thumb: optional(contentText),
  small: optional(contentText),
  regular: optional(contentText),
  large: optional(contentText),
  huge: optional(contentText),
  original: optional(contentText),
});

/** Keeps what else is known of a picture. Every window that shows it reads its addresses. */
export function parseImage(value: unknown): UserImage {
  parseAddresses(value);
  return anyFields(value);
}
