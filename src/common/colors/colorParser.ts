import { type Colord, colord, extend } from 'colord';
import cssNames from 'colord/plugins/names';

extend([cssNames]);

/** Reads a hexadecimal, rgb() or hsl() text or a CSS colour name. */
export function parseColor(text: unknown): Colord | undefined {
  if (typeof text !== 'string') return undefined;
  const color = colord(text);
  return color.isValid() ? color : undefined;
}

/** Reads what was typed into a colour field: also with blanks around it, and hexadecimal digits without their sign. */
export const parseTypedColor = (text: string) => parseColor(text.trim()) ?? parseColor(`#${text.trim()}`);
