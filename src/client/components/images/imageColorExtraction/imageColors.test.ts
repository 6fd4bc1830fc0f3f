/*
 * Checks the way from raw pixel bytes to the palette stored in an element. The first test runs the
 * pixel functions alone; the others dispatch the extraction to a store, with permissions and
 * picture reading mocked. Fake timers stand in for the second during which palettes are gathered
 * before they are saved.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { updateElement } from '#client/element/actions/elementUpdateActions.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { createAppStore } from '#client/store/createAppStore.ts';
import type { AppMiddleware } from '#client/store/storeTypes.ts';
import { createThunkMiddleware } from '#client/store/thunkMiddleware.ts';
import { loadTestElements } from '#client/testing/elementActions.ts';
import { getElementPermissions } from '#client/utils/permissions/permissionsSelector.ts';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { ACCESS_BITS } from '#common/permissions/permissionBitsConstants.ts';
import { createImagePixelArray, createPalette } from './createImageHistogramPalette.ts';
import { getColorPaletteFromUrl } from './getColorPaletteFromUrl.ts';
import { extractElementImageColors } from './imageColorActions.ts';

// Vitest hoists these calls above the imports, so the actions under test get the mocked modules
// too.
vi.mock('./getColorPaletteFromUrl.ts');
vi.mock('#client/utils/permissions/permissionsSelector.ts');

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const EDITOR = ACCESS_BITS.READ | ACCESS_BITS.WRITE | ACCESS_BITS.SAVE;

it('averages similar opaque pixels and lists the most frequent colour first', () => {
  // Pixels one and three share the bucket 0:0:0 and average to 1.5, 2.5, 3.5, rounded up to 2, 3,
  // 4. A red of 52 falls just into the next bucket, as 52 * 5 / 256 is 1.02. An alpha of 125 is
  // still accepted, while 124 drops the fourth pixel. Green comes before red because it was met
  // later.
  const bytes = [1, 2, 3, 255, 52, 0, 0, 125, 2, 3, 4, 255, 255, 0, 0, 124, 0, 255, 0, 255];
  expect(createPalette(createImagePixelArray(bytes, 5, 1))).toEqual([
    [2, 3, 4],
    [0, 255, 0],
    [52, 0, 0],
  ]);
});

it.each([
  ['an empty palette is stored', EDITOR, [], 'old', { regular: 'old', colors: [] }],
  ['a failure is not', EDITOR, null, 'old', { regular: 'old' }],
  ['a reader stores nothing', ACCESS_BITS.READ, ['#fff'], 'old', { regular: 'old' }],
  ['an exchanged picture stays as it is', EDITOR, ['#fff'], 'new', { regular: 'new' }],
])('%s', async (_name, permissions, colors, regular, image) => {
  vi.mocked(getElementPermissions).mockReturnValue(permissions);
  vi.mocked(getColorPaletteFromUrl).mockResolvedValue(colors);
  const store = createAppStore([createThunkMiddleware()]);
  store.dispatch(loadTestElements({ id: 'a', content: { image: { regular: 'old' } } }));

  const extraction = store.dispatch(extractElementImageColors('a', 'old'));
  // The extraction has passed its first check and is waiting by now, so only the second check,
  // just before saving, can notice the exchange.
  store.dispatch(updateElement({ id: 'a', changes: { image: { regular } } }));
  // Must come before the await below: the save waits on a fake timer, which would otherwise never
  // fire.
  await vi.runAllTimersAsync();
  await extraction;
  expect(getElements(store.getState()).toJS()).toHaveProperty('a.content.image', image);
});

it('saves the palettes of many new pictures as one edit', async () => {
  vi.mocked(getElementPermissions).mockReturnValue(EDITOR);
  vi.mocked(getColorPaletteFromUrl).mockResolvedValue(['#fff']);
  const sent: AppAction[] = [];
  // push returns the new length, so the index is that of the action just noted.
  const note: AppMiddleware = () => (next) => (action) => next(sent[sent.push(action) - 1]);
  const store = createAppStore([createThunkMiddleware(), note]);
  const ids = ['a', 'b', 'c'];
  store.dispatch(loadTestElements(...ids.map((id) => ({ id, content: { image: { regular: id } } }))));
  const handleChange = vi.fn();
  // Subscribed after the elements are loaded, so that only the save is counted.
  store.subscribe(handleChange);

  for (const id of ids) void store.dispatch(extractElementImageColors(id, id));
  await vi.runAllTimersAsync();
  expect(handleChange).toHaveBeenCalledOnce();
  for (const id of ids) expect(getElements(store.getState()).toJS()).toHaveProperty([id, 'content', 'image', 'colors']);
  // Each update carries the picture as it was before the palette was added.
  const expectations = ids.map((regular) => ({ expected: { changes: { image: { regular } } } }));
  expect(sent.at(-1), 'a picture that has been exchanged elsewhere stays').toMatchObject({ updates: expectations });
});
