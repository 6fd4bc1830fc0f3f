import { escape as escapeHtml } from 'es-toolkit';
import { toTiptapContent } from '#common/documentEditor/conversion/toTiptapContent.ts';
import { doesEditorJsonHaveText } from '#common/documentEditor/richContentQueries.ts';
import { isColumn, isTask, isTaskList } from '#common/elements/utils/elementTypeUtils.ts';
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

export type GetChildren = (listId: string) => ClipboardElement[];

const hasTasksInside = (element: ClipboardElement) => isTaskList(element) || isTask(element);

/** What other programs get along with a column or a to-do list. */
export const getContents = (element: ClipboardElement, getChildren: GetChildren) =>
  hasTasksInside(element) || isColumn(element) ? getChildren(element.id) : [];

/** A column with its cards, and to-dos as a nested list. */
function renderWithContents(element: ClipboardElement, getChildren: GetChildren): string {
  const hasTasks = hasTasksInside(element);
  const contents = getContents(element, getChildren)
    .map((child) => renderWithContents(child, getChildren))
    .filter(Boolean);
  const items = contents.map((html) => `<li>${html}</li>`).join('');
  return renderElement(element) + (hasTasks && items ? `<ul>${items}</ul>` : contents.join(''));
}

/** What other programs get of the elements; empty when none of them has anything to show. */
export function renderClipboardHtml(elements: readonly ClipboardElement[], getChildren: GetChildren) {
  const fragments = elements.map((element) => renderWithContents(element, getChildren)).filter(Boolean);
  return fragments.length > 0 ? `<meta charSet='utf-8'>${fragments.join('<div></div>')}<div></div>` : '';
}
