import { createContext, type ReactNode } from 'react';
import { createDispatchHook, createStoreHook, Provider, type ReactReduxContextValue } from 'react-redux';
import type { MeasurementsStore } from './configureMeasurementsStore.ts';

const MeasurementsStoreContext = createContext<ReactReduxContextValue | null>(null);

export const MeasurementsProvider = ({ store, children }: { store: MeasurementsStore; children?: ReactNode }) => (
  <Provider store={store as ReactReduxContextValue['store']} context={MeasurementsStoreContext}>
    {children}
  </Provider>
);

export const useMeasurementsDispatch: () => MeasurementsStore['dispatch'] =
  createDispatchHook(MeasurementsStoreContext);
export const useMeasurementsStore = createStoreHook(MeasurementsStoreContext) as () => MeasurementsStore;
