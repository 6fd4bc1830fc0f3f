import type { RootState } from '../store/storeTypes.ts';

const getClientData = (state: RootState) => state.get('app').get('clientData');

export const getClientIdSelector = (state: RootState) => getClientData(state).get('clientId');

export const getClientTickSelector = (state: RootState) => getClientData(state).get('clientTick');
