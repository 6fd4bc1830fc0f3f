import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getContentField, getUrl } from '#common/elements/utils/elementPropertyUtils.ts';
import { toLinkUrl } from '#common/links/linkUtils.ts';

/** Whether the preview is that of the address. After an edit or its undo, the old one stays until the next has come. */
export function hasCurrentPreview(element: MaybeElement) {
  const link = getContentField<{ url?: string }>(element, 'link');
  return !!link && (!link.url || link.url === toLinkUrl(getUrl(element)));
}
