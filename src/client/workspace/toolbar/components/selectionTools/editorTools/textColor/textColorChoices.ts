import { capitalize } from 'es-toolkit';
import { VALID_QUORVINE_HIGHLIGHT_COLORS, VALID_QUORVINE_TEXT_COLORS } from '#common/documentEditor/jsonContent.ts';

export const TEXT_COLOR_CHOICES = VALID_QUORVINE_TEXT_COLORS.map((color) => ({
  color,
  label: `${capitalize(color)} text`,
  className: `text-${color}`,
}));

export const HIGHLIGHT_CHOICES = VALID_QUORVINE_HIGHLIGHT_COLORS.map((color) => ({
  color,
  label: `${color === 'darkgrey' ? 'Dark grey' : capitalize(color)} highlight`,
  className: `bg-${color}`,
}));
