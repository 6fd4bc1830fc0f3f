import { escape as escapeHtml } from 'es-toolkit';
import { toTiptapContent } from '#common/documentEditor/conversion/toTiptapContent.ts';
import { doesEditorJsonHaveText } from '#common/documentEditor/richContentQueries.ts';
import { renderTextHtml } from '../../components/documentEditor/static/renderTextHtml.ts';
import { toStorageUrl } from '../../utils/storageUrls.ts';
import type { ClipboardElement } from './clipboardActions.ts';

const isWebAddress = (address: unknown): address is string =>
  typeof address === 'string' && /^https?:\/\//i.test(address);

function renderElement({ content: { textContent, title, url, image } = {} }: ClipboardElement) {
  const name = typeof title === 'string' ? title : '';
  if (doesEditorJsonHaveText(textContent)) return renderTextHtml(toTiptapContent(textContent));
  if (isWebAddress(url)) return `<a href="${escapeHtml(url)}">${escapeHtml(name || url)}</a>`;
  if (name) return `<p>${escapeHtml(name)}</p>`;
  return isWebAddress(image?.original)
    ? `<img src="${escapeHtml(toStorageUrl(image.original) ?? image.original)}">`
    : '';
}

/** What other programs get of the elements; empty when none of them has anything to show. */
export function renderClipboardHtml(elements: readonly ClipboardElement[]) {
  const fragments = elements.map(renderElement).filter(Boolean);
  return fragments.length > 0 ? `<meta charSet='utf-8'>${fragments.join('<div></div>')}<div></div>` : '';
}
