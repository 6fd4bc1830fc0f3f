import type { RootState } from '../../store/storeTypes.ts';
import type { ModalName } from './modalConstants.ts';

export const getModalSlice = (state: RootState) => state.get('app').get('modal');

export const activeModalIdSelector = (state: RootState) => getModalSlice(state).get('activeModal');

/** Route modals and error notices do not count. */
export const getIsModalOpen = (state: RootState) => Boolean(activeModalIdSelector(state));

export const getModalState = (modalName: ModalName) => (state: RootState) =>
  getModalSlice(state).get('modalState').get(modalName);

export const getModalStateProp = (modalName: ModalName, key: string) => (state: RootState) =>
  getModalState(modalName)(state)?.get(key);
