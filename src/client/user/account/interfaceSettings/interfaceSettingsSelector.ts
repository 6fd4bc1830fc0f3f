import type { RootState } from '#client/store/storeTypes.ts';

export const areDnd3dEffectsEnabledSelector = (state: RootState) =>
  state.get('app').get('interfaceSettings').get('enableDnd3dEffects');
