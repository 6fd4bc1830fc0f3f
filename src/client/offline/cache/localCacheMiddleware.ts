import { debounce, noop } from 'es-toolkit';
import type { Action } from '#common/actions/actionTypes.ts';
import { ExperimentId } from '#common/experiments/experimentsConstants.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { sendNewRelicPageAction } from '../../analytics/timing/analyticsTimingService.ts';
import { getCurrentUserToken } from '../../auth/authService.ts';
import { simpleDecodeJwt } from '../../auth/authTokenClientUtils.ts';
import { shouldDisableCache } from '../../debug/debugUtil.ts';
import { logger } from '../../logger/logger.ts';
import { LoggerChannel } from '../../logger/loggerConstants.ts';
import { getPageWindow } from '../../platform/environment.ts';
import type { AppMiddleware, GetState, RootState } from '../../store/storeTypes.ts';
import { CURRENT_USER_SET } from '../../user/currentUserConstants.ts';
import { getCurrentUserId, getIsFeatureEnabledForCurrentUser } from '../../user/currentUserSelector.ts';
import { rICThrottle } from '../../utils/rIC.ts';
import { onEmptiedDatabase } from '../persistence/emptiedDatabase.ts';
import { isPersistenceLayerEnabled } from '../persistence/utils/persistenceLayerSupport.ts';
import { getPersistenceLayerWorkerInstance } from '../persistence/worker/persistenceLayerWorkerInstance.ts';
import { onLeaving } from '../unsaved/unsavedRecords.ts';
import { isUserChange } from '../userChange.ts';
import { clearCachedReduxState, localCacheSupported, setCachedReduxState } from './cachedStateStorage.ts';
import { ConversionTimeViolationError, hasCachedStateChanged } from './cacheObject.ts';
import { LOCAL_CACHE_FORCE_CLEAR } from './localCacheActions.ts';

const SAVE_DELAY = SECOND;

const log = logger.createChannel(LoggerChannel.INSTANT_APP);

const isLocalCacheEnabled = getIsFeatureEnabledForCurrentUser(ExperimentId.clientLocalCache);

const clearsSnapshot = (action: Action) => isUserChange(action) || action.type === LOCAL_CACHE_FORCE_CLEAR;

/** False once another tab has signed out. */
const isStillSignedIn = (state: RootState) => simpleDecodeJwt(getCurrentUserToken())?._id === getCurrentUserId(state);

/** A snapshot says up to when its boards are complete, so it must never be ahead of the records that it names. */
const areElementsStored = async (state: RootState) =>
  !isPersistenceLayerEnabled(state) || (await getPersistenceLayerWorkerInstance().flush());

function createSnapshotSaver(getState: GetState) {
  let enabled = false;
  let dirty = false;
  let stopListening = noop;

  const saveWhenIdle = rICThrottle(save);
  const saveAfterQuiet = debounce(saveWhenIdle, SAVE_DELAY);

  async function save() {
    if (!dirty || shouldDisableCache()) return;
    dirty = false;
    const state = getState();
    try {
      if ((await areElementsStored(state)) && enabled && isStillSignedIn(state)) await setCachedReduxState(state);
    } catch (error) {
      if (!(error instanceof ConversionTimeViolationError)) throw error;
      log.warn('JS conversion time violation, disabling instant app', error);
      sendNewRelicPageAction('featureForceDisable', { feature: 'clientLocalCache', code: error.code });
      disable();
    }
  }

  function enable() {
    enabled = true;
    getPageWindow()?.addEventListener('beforeunload', save);
    // A phone may end a hidden page at once, and a start without a connection has nothing newer.
    stopListening = onLeaving(save);
  }

  function disable() {
    enabled = false;
    dirty = false;
    saveAfterQuiet.cancel();
    saveWhenIdle.cancel();
    getPageWindow()?.removeEventListener('beforeunload', save);
    stopListening();
    void clearCachedReduxState();
  }

  function requestSave() {
    if (!enabled) return;
    dirty = true;
    saveAfterQuiet();
  }

  return { enable, disable, requestSave };
}

export const localCacheMiddleware: AppMiddleware =
  ({ getState }) =>
  (next) => {
    if (!localCacheSupported) return next;

    const saver = createSnapshotSaver(getState);
    if (isLocalCacheEnabled(getState())) saver.enable();
    onEmptiedDatabase((userId) => {
      if (userId === getCurrentUserId(getState())) saver.requestSave();
    });

    return (action) => {
      if (clearsSnapshot(action)) saver.disable();

      const before = getState();
      const result = next(action);
      if (action.type === CURRENT_USER_SET) {
        if (isLocalCacheEnabled(getState())) saver.enable();
        else saver.disable();
      }
      if (hasCachedStateChanged(before, getState())) saver.requestSave();
      return result;
    };
  };
