import { expect, it, vi } from 'vitest';
import { tidyPastedHtml } from './tidyPastedHtml.ts';

it.each([
  ['a table', '<table><tr><td>a</td><td><img src="x" onerror="steal()"></td></tr></table>'],
  ['a list', '<p style="mso-list:l0 level1"><i style="mso-list:Ignore">1.</i><img src="x" onerror="steal()"></p>'],
])('keeps the scripts in %s away from the page', (_name, html) => {
  const createOnPage = vi.spyOn(document, 'createElement');
  expect(tidyPastedHtml(html)).toContain('<img');
  // In an element of the page a picture is loaded at once, even one that is never shown.
  expect(createOnPage).not.toHaveBeenCalled();
});
