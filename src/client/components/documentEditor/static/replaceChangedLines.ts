/** Only what the nodes hold differs, as when a list gets another line. */
const differInside = (present: Node, next: Node) => present.cloneNode().isEqualNode(next.cloneNode());

function replaceChanged(root: Node, nextRoot: Node) {
  const [present, next] = [[...root.childNodes], [...nextRoot.childNodes]];
  const common = Math.min(present.length, next.length);

  let start = 0;
  while (start < common && present[start].isEqualNode(next[start])) start++;
  let end = 0;
  while (end < common - start && present[present.length - 1 - end].isEqualNode(next[next.length - 1 - end])) end++;

  const following = present[present.length - end] ?? null;
  const leaving = present.slice(start, present.length - end);
  const coming = next.slice(start, next.length - end);
  if (leaving.length === 1 && coming.length === 1 && differInside(leaving[0], coming[0])) {
    replaceChanged(leaving[0], coming[0]);
    return;
  }
  for (const node of coming) root.insertBefore(node, following);
  for (const node of leaving) root.removeChild(node);
}

/**
 * Leaves the lines before and after a change as they are. Whoever reads there, while somebody else writes, keeps what they
 * have marked and their place, which the browser holds by the lines in view.
 */
export function replaceChangedLines(root: Element, markup: string) {
  const template = document.createElement('template');
  template.innerHTML = markup;
  replaceChanged(root, template.content);
}
