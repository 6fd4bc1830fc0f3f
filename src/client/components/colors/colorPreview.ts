// A preview adds an attribute and a variable to the nodes, and leaves alone what their views have written.

import { getIsLightColor } from '#common/colors/coreColorUtil.ts';
import './colorPreview.scss';

type Preview = { targets: string; attribute: string; variable: string };

const COLOR: Preview = { targets: '.color-target', attribute: 'data-color-preview', variable: '--preview-color' };
const BACKGROUND: Preview = {
  targets: '.background-color-target',
  attribute: 'data-background-preview',
  variable: '--preview-background',
};

const show =
  ({ targets, attribute, variable }: Preview) =>
  (color: string) => {
    const tone = getIsLightColor(color) ? 'light' : 'dark';
    for (const node of document.querySelectorAll<HTMLElement>(targets)) {
      node.setAttribute(attribute, tone);
      node.style.setProperty(variable, color);
    }
  };

export const setTemporarySelectedElementsColorStyles = show(COLOR);
export const setTemporarySelectedElementsBackgroundColorStyles = show(BACKGROUND);

export function clearTemporaryColorStyles() {
  for (const { attribute, variable } of [COLOR, BACKGROUND]) {
    for (const node of document.querySelectorAll<HTMLElement>(`[${attribute}]`)) {
      node.removeAttribute(attribute);
      node.style.removeProperty(variable);
    }
  }
}
