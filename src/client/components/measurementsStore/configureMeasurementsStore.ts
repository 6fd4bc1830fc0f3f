import { applyMiddleware, legacy_createStore as createStore, type Middleware, type Store } from 'redux';
import type { Action } from '#common/actions/actionTypes.ts';
import { isBatchAction } from '#common/actions/batchActions.ts';
import { isGlobalDebugEnabled } from '../../debug/debugUtil.ts';
import { LoggerChannel } from '../../logger/loggerConstants.ts';
import { getStoreLogMiddleware } from '../../logger/storeLogging.ts';
import { addStateToWindowMiddleware } from '../../store/addStateToWindowMiddleware.ts';
import { bulkingMiddleware } from '../../store/batching.ts';
import { combineSlices } from '../../store/combineSlices.ts';
import { elementMeasurementsMapReducer } from './elementMeasurementsMapReducer.ts';
import { BULK_MEASUREMENT_ACTIONS } from './measurementsConstants.ts';
import type { MeasurementsState } from './measurementsTypes.ts';

export type MeasurementsStore = Store<MeasurementsState, Action>;

const measurementsReducer = combineSlices({ elementMeasurements: elementMeasurementsMapReducer });

/** A store of its own, so that measuring passes none of the application's middlewares and wakes none of its views. */
export function configureMeasurementsStore(initialState?: MeasurementsState): MeasurementsStore {
  const middleware = [
    // A ready-made batch is newer than what waits in the queue, and must not be overwritten by it.
    bulkingMiddleware({ bulkActionTypes: BULK_MEASUREMENT_ACTIONS, flushBefore: isBatchAction }),
    ...getStoreLogMiddleware(LoggerChannel.STORE_LOG_MEASUREMENTS),
    ...(isGlobalDebugEnabled() ? [addStateToWindowMiddleware('msr_')] : []),
  ];
  return createStore(measurementsReducer, initialState, applyMiddleware(...(middleware as Middleware[])));
}
