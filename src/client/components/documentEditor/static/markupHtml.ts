import { escape } from 'es-toolkit';
import { HOLE, type Markup } from '../textMarkup.ts';

export const escapeHtml = (value: unknown) => escape(String(value));

/** The markup as HTML, with the given HTML in its hole. */
export function toHtml([tag, attributes, ...children]: Markup, contentHtml = ''): string {
  let html = `<${tag}`;
  for (const name in attributes) {
    if (attributes[name] !== undefined) html += ` ${name}="${escapeHtml(attributes[name])}"`;
  }
  html += '>';
  if (tag === 'br') return html;

  for (const child of children) {
    if (child === HOLE) html += contentHtml;
    else html += typeof child === 'string' ? escapeHtml(child) : toHtml(child, contentHtml);
  }
  return `${html}</${tag}>`;
}
