import { clamp } from 'es-toolkit';
import { logger } from '../../logger/logger.ts';

const DEFAULT_LOG_TITLE_STYLE = 'font-weight: bold;';
const DEFAULT_LOG_ENTRY_STYLE = ['font-weight: normal;', 'color: #00a6ff; font-weight: normal;'];

type Section = { title: string; entries: [key: string, value: unknown][] };

/** Writes one block, in which the values of all sections begin in the same column. */
export function logDebugData(sections: Section[]) {
  const entries = sections.flatMap((section) => section.entries);
  const keyWidth = Math.max(0, ...entries.map(([key]) => key.length));
  const valueWidth = Math.max(0, ...entries.map(([, value]) => String(value).length));
  const rule = '_'.repeat(clamp(keyWidth + valueWidth + 6, 20, 60));

  const formatEntry = ([key, value]: Section['entries'][number]) =>
    `  %c${`${key}:`.padEnd(keyWidth + 1)} %c${String(value).replaceAll('%', '%%')}\n`;
  const formatSection = ({ title, entries }: Section) =>
    `%c${title.toUpperCase()}\n${rule}\n\n${entries.map(formatEntry).join('')}\n`;
  const getStyles = ({ entries }: Section) => [
    DEFAULT_LOG_TITLE_STYLE,
    ...entries.flatMap(() => DEFAULT_LOG_ENTRY_STYLE),
  ];

  logger.log(`\n${sections.map(formatSection).join('')}`, ...sections.flatMap(getStyles));
}
