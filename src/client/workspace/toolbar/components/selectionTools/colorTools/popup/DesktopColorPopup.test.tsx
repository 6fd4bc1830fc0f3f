import { fireEvent, screen } from '@testing-library/react';
import { List } from 'immutable';
import { expect, it, vi } from 'vitest';
import { openPopup } from '#client/components/popupPanel/popupActions.ts';
import { updatePlatformDetails } from '#client/platform/platformActions.ts';
import { renderWithStores } from '#client/testing/renderWithStores.tsx';
import { DEFAULT_SUGGESTED_COLORS } from '#common/colors/colorConstants.ts';
import type { QVElement } from '#common/elements/elementModel.ts';
import { toElementRecord } from '#common/elements/elementRecord.ts';
import { buildElement } from '#common/elements/testing/elementBuilder.ts';
import type { QuorvineApplicationMode } from '#common/platform/platformTypes.ts';
import { getDualColorList, MAX_DUAL_COLORS } from '../dualColors/dualColorListUtils.ts';
import { DesktopColorPopup } from './DesktopColorPopup.tsx';

function showPopup(element: Partial<QVElement>, appMode: QuorvineApplicationMode = 'desktop') {
  const setColor = vi.fn();
  renderWithStores(
    <div id="app">
      <div className="Workspace workspace-ready" />
      <div className="tool background-color-target" data-testid="paper" />
      <DesktopColorPopup
        popupId="color"
        buttonSelector=".tool"
        selectedElements={List([toElementRecord(buildElement(element))])}
        customColorHandler={setColor}
      />
    </div>,
    updatePlatformDetails({ appMode }),
    openPopup('color'),
  );
  return setColor;
}

const has = (name: string | RegExp) => screen.queryAllByRole('button', { name }).length > 0;

it.each([
  ['a plain note', {}, { switch: true, papers: true, transparent: true, pairs: true }],
  [
    'a note with only a strip',
    { content: { color: 'RED' } },
    { switch: true, papers: false, transparent: false, pairs: false },
  ],
  ['a column', { elementType: 'COLUMN' }, { switch: true, papers: true, transparent: false, pairs: false }],
  ['a board', { elementType: 'BOARD' }, { switch: false, papers: false, transparent: false, pairs: true }],
  ['a line', { elementType: 'LINE' }, { switch: false, papers: false, transparent: false, pairs: false }],
] as const)('opens with the colours that suit %s', (_name, element, offered) => {
  showPopup(element);
  expect(has('Custom color...')).toBe(true);
  expect({
    switch: has('Top strip'),
    papers: has('Sand'),
    transparent: has('Transparent'),
    pairs: has(/ on /),
  }).toEqual(offered);
});

it.each([
  ['Enter', '0a0', [['#00aa00']], false],
  ['Escape', '0a0', [], false],
  ['Enter', 'nonsense', [], true],
])('previews a custom colour, and on %s after %j reports %j', (key, text, calls, staysOpen) => {
  const setColor = showPopup({});
  fireEvent.click(screen.getByRole('button', { name: 'Custom color...' }));
  const field = screen.getByLabelText('Color value');
  const readPreview = () => screen.getByTestId('paper').style.getPropertyValue('--preview-background');

  fireEvent.change(field, { target: { value: '#123456' } });
  expect(readPreview()).toBe('#123456');

  fireEvent.change(field, { target: { value: text } });
  fireEvent.keyDown(field, { key });
  expect(setColor.mock.calls).toEqual(calls);
  expect(field.isConnected).toBe(staysOpen);
  expect(readPreview()).toBe(staysOpen ? '#123456' : '');
});

it.each([
  ['mobile', true],
  ['desktop', false],
] as const)('leads back from the chooser in the %s layout: %s', (appMode, expected) => {
  showPopup({}, appMode);
  fireEvent.click(screen.getByRole('button', { name: 'Custom color...' }));
  expect(has('Custom color...')).toBe(false);
  fireEvent.keyDown(screen.getByLabelText('Color value'), { key: 'Enter' });
  expect(has('Custom color...')).toBe(expected);
});

it("offers each of the board's own pairs once, and cuts the derived ones first", () => {
  const boards = Array.from({ length: MAX_DUAL_COLORS - 1 }, (_, index) =>
    buildElement({ elementType: 'BOARD', content: { color: 'RED', secondaryColor: `#0000${10 + index}` } }),
  );
  const primaries = getDualColorList(DEFAULT_SUGGESTED_COLORS, [...boards, ...boards]).map(({ primary }) => primary);
  expect(primaries).toEqual([DEFAULT_SUGGESTED_COLORS.at(-1), ...boards.map(() => 'RED')]);
});
