/*
 * Writes rows of cell texts as tab-separated text or as an HTML table.
 */
import { escape as escapeHtml } from 'es-toolkit';

const quote = (text: string) => (/[\t\r\n]|^"/.test(text) ? `"${text.replaceAll('"', '""')}"` : text);

export const writeTabSeparated = (rows: string[][]) => rows.map((texts) => texts.map(quote).join('\t')).join('\n');

export function writeHtmlTable(rows: string[][]) {
  // Escaping has to come first, or the line break tags would be escaped too.
  const writeCell = (text: string) => `<td>${escapeHtml(text).replaceAll('\n', '<br>')}</td>`;
  return `<table>${rows.map((texts) => `<tr>${texts.map(writeCell).join('')}</tr>`).join('')}</table>`;
}
