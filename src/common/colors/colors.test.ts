import { Map as ImMap } from 'immutable';
import { describe, expect, it } from 'vitest';
import {
  getIsLightElementColor,
  getIsLightIconViewColor,
  getIsLowContrastColorWithInterface,
} from './colorComparisonUtil.ts';
import { BOARD_BACKGROUND_COLORS, COLORS, SKETCH_BACKGROUND_COLORS } from './colorConstants.ts';
import { convertColor, isColorText } from './colorConversionUtil.ts';
import { getColorName } from './colorNameUtil.ts';
import { colorPalette } from './colorPalette.ts';
import { getColorIsColorful, getContrastRatio, isColorAccessible, mixColorsForOverlayEffect } from './coreColorUtil.ts';
import { getColorDisplayValue, getColorToPersist, getElementColorHexValue } from './elementColorFormatUtil.ts';

const rgbSwatch = ImMap({ space: 'RGB' as const, value: 'rgb(1, 2, 3)' });

describe('forms of a colour', () => {
  it.each([
    [COLORS.RED, 'RED'],
    [COLORS.NONE, null],
    ['#ABC', '#ABC'],
    ['', null],
  ])('stores %j as %j', (color, stored) => {
    expect(getColorToPersist(color)).toBe(stored);
  });

  it.each([
    ['RED', '#ff4d4d', '#ff4d4d'],
    ['#ABC', '#ABC', '#ABC'],
    ['rgb(255,0,0)', '#ff0000', 'rgb(255, 0, 0)'],
    [rgbSwatch, '#010203', 'rgb(1, 2, 3)'],
    ['GONE', undefined, null],
    ['constructor', undefined, null],
    [null, null, null],
  ])('reads %j as %s and shows it as %s', (color, hex, shown) => {
    expect(getElementColorHexValue(color)).toBe(hex);
    expect(getColorDisplayValue(color)).toBe(shown);
  });

  it("prefers the given table's preset to the element colour of the same name", () => {
    expect(getElementColorHexValue('BLUE', BOARD_BACKGROUND_COLORS)).toBe('#dceaf6');
  });

  it('keeps the exact colour through a change of notation', () => {
    const hsl = convertColor('#5882f7', 'HSL');
    expect(hsl?.value).toBe('hsl(224, 91%, 66%)');
    expect(convertColor(hsl, 'HEX')?.value).toBe('#5882f7');
  });

  it.each([
    ['#fa0', true],
    ['hsl(10, 50%, 50%)', true],
    ['rgb(1, 2)', false],
    ['orange', false],
    ['#2024', false],
  ])('takes typed %s for a colour: %s', (text, expected) => {
    expect(isColorText(text)).toBe(expected);
  });

  it.each([
    ['#fe0100', 'Red'],
    ['rgba(255, 216, 0, 0.5)', 'School Bus'],
    ['#000', 'Black'],
    ['no colour', null],
  ])('calls %s %s', (color, name) => {
    expect(getColorName(color)).toBe(name);
  });
});

describe('contrast', () => {
  it('follows WCAG without rounding', () => {
    expect(getContrastRatio('#000', 'white')).toBeCloseTo(21);
    expect(isColorAccessible('#767676', '#fff')).toBe(true);
    expect(isColorAccessible('#777777', '#fff')).toBe(false);
  });

  it('judges a preset by its value in the table that is asked', () => {
    expect(getIsLightElementColor('CYAN')).toBe(true);
    expect(getIsLightIconViewColor('CYAN')).toBe(false);
    expect(getIsLightIconViewColor('YELLOW')).toBe(true);
    expect(getIsLightElementColor('unreadable')).toBe(true);
    expect(getIsLightElementColor(null, false)).toBe(false);
  });

  it.each([
    [SKETCH_BACKGROUND_COLORS.WHITE.css, true, false],
    [SKETCH_BACKGROUND_COLORS.INK.css, false, false],
    [null, true, false],
    ['#ffffff', true, false],
    ['#444444', false, true],
    ['#4a4a4a', false, false],
  ])('finds %s faint on light: %s, on dark: %s', (color, onLight, onDark) => {
    expect(getIsLowContrastColorWithInterface(color, false)).toBe(onLight);
    expect(getIsLowContrastColorWithInterface(color, true)).toBe(onDark);
  });

  it.each([
    ['#670000', true],
    ['#660000', false],
    ['rgb(130, 70, 70)', false],
    ['#888888', false],
    ['unreadable', false],
  ])('finds %s colourful: %s', (color, expected) => {
    expect(getColorIsColorful(color)).toBe(expected);
  });

  it('mixes channel by channel, and throws for what is no colour', () => {
    expect(mixColorsForOverlayEffect('#000064', '#640000')).toBe('#0a005a');
    expect(() => mixColorsForOverlayEffect('unreadable', '#000')).toThrow('Unknown color');
  });
});

it('derives the rgba text and the variable of a design token', () => {
  expect(colorPalette.element.element_light_grey_1000.css).toBe('var(--element-elementlightgrey-1000)');
  expect(colorPalette.alert.alert_blue_1000.rgba).toBe('rgba(14, 132, 191, 1)');
  expect(colorPalette.neutral.opacity.white_1000_15).toEqual({
    hex: '#ffffff26',
    rgba: 'rgba(255, 255, 255, 0.15)',
    css: 'var(--opacity-white-1000-15)',
  });
});
