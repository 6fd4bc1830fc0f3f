import { expect, it } from 'vitest';
import { COLORS } from '#common/colors/colorConstants.ts';
import { buildElementRecord, inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { IN_LIST_MODE } from '#common/inList/listTypes.ts';
import { getBackgroundColorClasses, getColorCssValue, getCssPropertyForTextOnColor } from './elementColorStyleUtils.ts';
import { getSnapCoordinate, getSnapValue } from './elementSnapUtils.ts';
import { elementClassNames, getElementCardRenderedWidthPx, isElementBelowEditableWidth } from './elementUtil.ts';

const element = buildElementRecord({ content: { width: 20 } });
const inColumn = IN_LIST_MODE.IN_LIST_COLUMN;

it.each([
  ['its own width', {}, 198],
  ['the width it is being given', { tempSize: { width: 30 } }, 298],
  ['its own width while that one is 0', { tempSize: { width: 0 } }, 198],
  ['the width of its column', { inList: inColumn, parentWidthGU: 25 }, 230],
  ['the default in a column without width', { inList: inColumn, parentWidthGU: 0 }, 320],
])('draws a card at %s', (_case, props, expected) => {
  expect(getElementCardRenderedWidthPx({ element, gridSize: 10, ...props })).toBe(expected);
});

it.each([
  ['on a canvas', onCanvas('board'), true],
  ['in a list', inList('board'), false],
])('takes a small picture %s for too narrow to have a caption: %s', (_case, location, isTooNarrow) => {
  const picture = buildElementRecord({ location, content: { width: 9 } });
  expect(isElementBelowEditableWidth({ element: picture })).toBe(isTooNarrow);
});

it('lets the state decide a class that the extra classes name too', () => {
  const props = { element, inList: inColumn, parentWidthGU: 9, isHovered: true, isLocked: true };
  expect(elementClassNames('Card', props, { selected: true, wide: true }).split(' ').sort()).toEqual([
    'Card',
    'element-in-list',
    'in-list-column',
    'locked',
    'minimum-width',
    'wide',
  ]);
});

it.each([
  ['RED', COLORS.RED.css],
  ['SAND', 'var(--color-paper-sand, #f6eed6)'],
  ['#123456', '#123456'],
  [{ space: 'RGB', value: 'rgb(1, 2, 3)' } as const, 'rgb(1, 2, 3)'],
  ['NONE', null],
  ['constructor', null],
  ['url(https://elsewhere.example/pixel)', null],
  [{ space: 'HEX', value: 'url(x)' } as const, null],
])('paints %j as %j', (color, expected) => {
  expect(getColorCssValue(color)).toBe(expected);
});

it('sets text against the colour under it', () => {
  expect(getCssPropertyForTextOnColor('YELLOW')).toContain('dark-text');
  expect(getCssPropertyForTextOnColor('BLUE')).toContain('light-text');
  expect(getCssPropertyForTextOnColor('unreadable', false)).toContain('light-text');
  expect(getBackgroundColorClasses('INK')).toMatchObject({ 'colored-background-dark': true });
  expect(getBackgroundColorClasses(null)).toBeUndefined();
});

it.each([
  [4, false, '0%'],
  [96, false, '100%'],
  [52, false, '50%'],
  [53, false, '5.3rem'],
  [53, true, '53%'],
])('stores the point %d (relative: %s) as %s', (val, isRelative, expected) => {
  expect(getSnapCoordinate({ val, min: 0, max: 100, gridSize: 10, isRelative })).toBe(expected);
});

it.each([
  ['50%', 200],
  ['5.3rem', 153],
  ['40rem', 300],
  ['12', null],
  ['x%', null],
  ['', null],
])('reads the stored point %j as %j', (text, expected) => {
  expect(getSnapValue(text, 100, 300, 10)).toBe(expected);
});
