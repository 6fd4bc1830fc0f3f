/** What a screen reader finds in the node: without pictures that nothing describes, and with a gap between blocks. */
export const getSpokenText = (node: Node) => readNode(node).replace(/\s+/g, ' ').trim();

function readNode(node: Node): string {
  if (node instanceof Text) return node.data;
  if (node instanceof HTMLImageElement) return node.alt;
  if (!(node instanceof Element) || node.matches('[aria-hidden="true"], [role="img"]')) return '';
  const text = [...node.childNodes].map(readNode).join('');
  return getComputedStyle(node).display === 'inline' ? text : ` ${text} `;
}
