import { useDispatch, useSelector, useStore } from 'react-redux';
import type { AppStore } from './createAppStore.ts';
import type { RootState } from './storeTypes.ts';

export const useAppSelector = useSelector.withTypes<RootState>();
export const useAppDispatch = useDispatch.withTypes<AppStore['dispatch']>();
export const useAppStore = useStore.withTypes<AppStore>();
