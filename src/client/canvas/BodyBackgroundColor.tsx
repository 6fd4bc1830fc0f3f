import { compact } from 'es-toolkit';
import { useLayoutEffect } from 'react';
import { getIsLightColor, isColorAccessible } from '#common/colors/coreColorUtil.ts';
import { getCurrentVisibleBoard } from '../currentBoard/currentBoardIdSelector.ts';
import { useAppSelector } from '../store/storeHooks.ts';
import { getBackgroundColorCssValue, getIsCustomBackgroundColor } from './background/boardBackgroundUtils.ts';

export const BACKGROUND_VARIABLE = '--ws-canvas-background';
const CLASS_NAMES = ['custom-bg-light', 'custom-bg-dark', 'custom-bg-middle'];
/** The paler of the colours that small text has on light and on dark boards. */
const SMALL_TEXT_COLORS = { light: '#585f6b', dark: '#c6c6c6' };

function getClassNames(color: string) {
  const tone = getIsLightColor(color) ? 'light' : 'dark';
  return compact([`custom-bg-${tone}`, !isColorAccessible(color, SMALL_TEXT_COLORS[tone]) && 'custom-bg-middle']);
}

/** Returns the function that brings the theme's colour back. A named colour follows the theme and needs no class. */
function applyBackgroundColor(color: string, isCustom: boolean) {
  const { style, classList } = document.body;
  style.setProperty(BACKGROUND_VARIABLE, color);
  if (isCustom) classList.add(...getClassNames(color));

  return () => {
    style.removeProperty(BACKGROUND_VARIABLE);
    classList.remove(...CLASS_NAMES);
  };
}

/** Shows a colour that is not stored. Returns the function that brings back what was shown before. */
export function previewBackgroundColor(color: string) {
  const { style, classList } = document.body;
  const colorBefore = style.getPropertyValue(BACKGROUND_VARIABLE);
  const classesBefore = CLASS_NAMES.filter((name) => classList.contains(name));
  classList.remove(...classesBefore);
  const remove = applyBackgroundColor(color, true);

  return () => {
    remove();
    style.setProperty(BACKGROUND_VARIABLE, colorBefore);
    classList.add(...classesBefore);
  };
}

/** The colour goes to the body, because the toolbar and the board's header take it too. */
export function BodyBackgroundColor() {
  const color = useAppSelector((state) => getBackgroundColorCssValue(getCurrentVisibleBoard(state)));
  const isCustom = useAppSelector((state) => getIsCustomBackgroundColor(getCurrentVisibleBoard(state)));
  useLayoutEffect(() => (color ? applyBackgroundColor(color, isCustom) : undefined), [color, isCustom]);
  return null;
}
