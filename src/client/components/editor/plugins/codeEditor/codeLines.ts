/** The line of a block's text on which a position lies. Its end is before the line break. */
export function getLineAt(text: string, offset: number) {
  const start = text.slice(0, offset).lastIndexOf('\n') + 1;
  const [line] = text.slice(start).split('\n', 1);
  return { start, end: start + line.length, text: line };
}

export const getIndentForLine = (line: string) => /^(?: +|\t*)/.exec(line)?.[0] ?? '';
