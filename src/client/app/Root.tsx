import { Provider } from 'react-redux';
import type { TiptapEditorStore } from '../components/documentEditor/store/configureTiptapEditorStore.ts';
import { TiptapEditorStoreProvider } from '../components/documentEditor/store/TiptapEditorStoreProvider.tsx';
import { DefaultErrorRenderer } from '../components/error/DefaultErrorRenderer.tsx';
import { ErrorBoundary } from '../components/error/ErrorBoundary.tsx';
import type { MeasurementsStore } from '../components/measurementsStore/configureMeasurementsStore.ts';
import { MeasurementsProvider } from '../components/measurementsStore/MeasurementsProvider.tsx';
import { Router } from '../routing/Router.tsx';
import type { AppStore } from '../store/createAppStore.ts';
import { ROUTES } from './routes.ts';

type RootProps = { store: AppStore; measurementsStore: MeasurementsStore; nodeEditorStore: TiptapEditorStore };

export const Root = ({ store, measurementsStore, nodeEditorStore }: RootProps) => (
  <Provider store={store}>
    <MeasurementsProvider store={measurementsStore}>
      <TiptapEditorStoreProvider store={nodeEditorStore}>
        <ErrorBoundary ErrorRenderer={DefaultErrorRenderer}>
          <Router routes={ROUTES} />
        </ErrorBoundary>
      </TiptapEditorStoreProvider>
    </MeasurementsProvider>
  </Provider>
);
