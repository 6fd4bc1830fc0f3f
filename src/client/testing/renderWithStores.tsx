import { render } from '@testing-library/react';
import type { ReactNode } from 'react';
import { Provider } from 'react-redux';
import type { Action } from '#common/actions/actionTypes.ts';
import { configureMeasurementsStore } from '../components/measurementsStore/configureMeasurementsStore.ts';
import { MeasurementsProvider } from '../components/measurementsStore/MeasurementsProvider.tsx';
import { createAppStore } from '../store/createAppStore.ts';
import { createThunkMiddleware } from '../store/thunkMiddleware.ts';
import { stateAfter } from './stateAfter.ts';

/** Draws a view over the state that the actions make. Thunks run; no other middleware does. */
export function renderWithStores(view: ReactNode, ...actions: Action[]) {
  const measurementsStore = configureMeasurementsStore();
  const store = createAppStore([createThunkMiddleware({ measurementsStore })], stateAfter(...actions));
  const wrapper = ({ children }: { children: ReactNode }) => (
    <Provider store={store}>
      <MeasurementsProvider store={measurementsStore}>{children}</MeasurementsProvider>
    </Provider>
  );
  return { store, measurementsStore, ...render(view, { wrapper }) };
}
