import { expect, it, vi } from 'vitest';
import { ELEMENT_DELETE } from '#common/elements/elementConstants.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { updateElement } from '../element/actions/elementUpdateActions.ts';
import type { AppThunk } from '../store/storeTypes.ts';
import { createBoardStore } from '../testing/boardStore.ts';
import { http } from '../utils/services/http/http.ts';
import { fetchAppInitialisation } from './currentUserInitialisation.ts';
import { fetchNavigationHistory } from './navigationHistory/navigationHistoryActions.ts';

vi.mock('../utils/services/http/http.ts');

it.each<[string, AppThunk<Promise<unknown>>]>([
  ["the user's boards", fetchAppInitialisation(0)],
  ['the boards viewed last', fetchNavigationHistory()],
])('%s arrive with what has been done to them here meanwhile', async (_name, fetch) => {
  const [shed, hut] = ['shed', 'hut'].map((id) => ({
    id,
    elementType: 'BOARD' as const,
    location: onCanvas('board'),
    content: { title: 'Old' },
  }));
  const { dispatch, element } = createBoardStore(shed, hut);
  vi.mocked(http).mockImplementationOnce(async () => {
    dispatch(updateElement({ id: 'shed', changes: { title: 'New' } }));
    dispatch({ type: ELEMENT_DELETE, id: 'hut' });
    return { data: { initialised: {}, history: [], elements: { shed, hut }, users: {} } } as never;
  });
  await dispatch(fetch);
  expect([getTitle(element('shed')), element('hut')]).toEqual(['New', undefined]);
});
