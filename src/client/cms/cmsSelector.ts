/*
 * Reads an entry's data, giving undefined until that entry is stored.
 */
import type { RootState } from '../store/storeTypes.ts';

export const getCmsData = (name: string) => (state: RootState) => state.get('app').get('cms').get(name)?.get('data');
