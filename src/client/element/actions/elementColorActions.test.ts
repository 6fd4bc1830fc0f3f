import { expect, it, vi } from 'vitest';
import { convertColor } from '#common/colors/colorConversionUtil.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import type { QVElement } from '#common/elements/elementModel.ts';
import { getCaption, getColor, getContent } from '#common/elements/utils/elementPropertyUtils.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import { updateElementsColorDisplay } from '../../workspace/toolbar/components/selectionTools/colorDisplayTool/colorDisplayActions.ts';
import { getColorSwatchContent } from '../colorSwatch/colorSwatchNaming.ts';
import { selectElements } from '../selection/selectionActions.ts';
import { updateSelectedElementsBackgroundColor, updateSelectedElementsColor } from './elementColorActions.ts';
import { updateElement } from './elementUpdateActions.ts';

function storeWithSelected(...elements: Partial<QVElement>[]) {
  const store = createBoardStore(...elements);
  store.dispatch(selectElements({ ids: elements.flatMap(({ id }) => id ?? []) }));
  return store;
}

const swatch = (id: string, content: object = {}): Partial<QVElement> => ({
  id,
  elementType: 'COLOR_SWATCH',
  content: { ...getColorSwatchContent('#ff0000', 'RGB'), ...content },
});

const paired = { background: { color: 'INK' }, secondaryColor: '#ffffff' };
const seeThrough = { transparent: { enabled: true } };

it.each([
  [
    'a strip leaves the text colour',
    'CARD',
    paired,
    updateSelectedElementsColor({ color: 'RED' }),
    { ...paired, color: 'RED' },
  ],
  [
    'a strip brings the paper back',
    'CARD',
    seeThrough,
    updateSelectedElementsColor({ color: 'RED' }),
    { color: 'RED', transparent: { enabled: false } },
  ],
  [
    'a plain colour ends a pair',
    'BOARD',
    { secondaryColor: '#fff' },
    updateSelectedElementsColor({ color: 'RED' }),
    { color: 'RED', secondaryColor: null },
  ],
  [
    'transparent takes paper and text colour',
    'CARD',
    paired,
    updateSelectedElementsBackgroundColor('TRANSPARENT'),
    { ...seeThrough, background: null, secondaryColor: null },
  ],
  [
    'a paper ends transparency',
    'CARD',
    seeThrough,
    updateSelectedElementsBackgroundColor('INK', '#ffffff'),
    { ...paired, transparent: { enabled: false } },
  ],
  [
    'only notes take a text colour',
    'COLUMN',
    {},
    updateSelectedElementsBackgroundColor('INK', '#ffffff'),
    { background: { color: 'INK' } },
  ],
] as const)('%s', (_name, elementType, content, change, expected) => {
  const store = storeWithSelected({ id: 'a', elementType, content });
  store.dispatch(change);
  expect(getContent(store.element('a'))).toEqual(expected);
});

it('colours the original through its synced copy, and makes no step of choosing the same colour again', () => {
  const store = createBoardStore(
    { id: 'original' },
    { id: 'copy', elementType: 'CLONE', content: { linkTo: 'original' } },
  );
  store.dispatch(selectElements({ ids: ['copy'] }));
  store.dispatch(updateSelectedElementsColor({ color: 'RED' }));
  store.dispatch(updateSelectedElementsColor({ color: 'RED' }));
  expect(getColor(store.element('original'))).toBe('RED');

  store.dispatch(undoAction());
  expect(getColor(store.element('original'))).toBeFalsy();
});

it("keeps a swatch's notation, and renames it in the same undo step unless somebody has named it", async () => {
  const store = storeWithSelected(swatch('plain'), swatch('named', { caption: 'Brand' }));
  const readCaptions = () => ['plain', 'named'].map((id) => getEditorJsonText(getCaption(store.element(id))));

  store.dispatch(updateSelectedElementsColor({ color: '#000000' }));
  expect(getColor(store.element('plain'))).toMatchObject({ value: 'rgb(0, 0, 0)' });
  await vi.waitFor(() => expect(readCaptions()).toEqual(['Black', 'Brand']));

  store.dispatch(undoAction());
  expect(getColor(store.element('plain'))).toMatchObject({ hex: '#ff0000' });
  expect(readCaptions()).toEqual(['Red', 'Brand']);
});

it('leaves a swatch the colour and the name that somebody else has given it since', async () => {
  const store = storeWithSelected(swatch('a'));
  const readCaption = () => getEditorJsonText(getCaption(store.element('a')));
  store.dispatch(updateSelectedElementsColor({ color: '#000000' }));
  await vi.waitFor(() => expect(readCaption()).toBe('Black'));

  const changes = getColorSwatchContent('#0000ff', 'RGB');
  store.dispatch({ ...updateElement({ id: 'a', changes }), remote: true });
  store.dispatch(undoAction());
  expect(getColor(store.element('a'))).toMatchObject({ hex: '#0000ff' });
  expect(readCaption()).toBe('Blue');
});

it.each([null, 'nonsense'])('leaves a swatch its colour when given %j', (color) => {
  const store = storeWithSelected(swatch('a'));
  store.dispatch(updateSelectedElementsColor({ color }));
  expect(getColor(store.element('a'))).toMatchObject({ hex: '#ff0000' });
});

it.each([
  ['HSL', { showColorValue: true, color: convertColor('#ff0000', 'HSL') }],
  ['OFF', { showColorValue: false, color: convertColor('#ff0000', 'RGB') }],
] as const)('shows the values of swatches as %s, and passes over other elements', (colorDisplay, expected) => {
  const store = createBoardStore(swatch('a'), { id: 'note', content: { color: 'RED' } });
  const elements = ['a', 'note'].flatMap((id) => store.element(id) ?? []);
  store.dispatch(updateElementsColorDisplay({ elements, colorDisplay }));
  expect(getContent(store.element('a'))).toMatchObject(expected);
  expect(getContent(store.element('note'))).toEqual({ color: 'RED' });
});
