import { loadStoreLoggers } from './logger/storeLogging.ts';
import './scss/index.scss';
import './app/AppShell.scss';
import { delay } from '#common/utils/lib/delay.ts';
import { connectToStore } from './analytics/timing/analyticsTimingService.ts';
import { installScreenshotMode, logWelcome } from './app/developerConsole.ts';
import { startFirewallProtection } from './app/firewallProtection.ts';
import { Root } from './app/Root.tsx';
import { renderView } from './app/renderView.ts';
import { ROUTES } from './app/routes.ts';
import { getCurrentUserToken } from './auth/authService.ts';
import { configureTiptapEditorStore } from './components/documentEditor/store/configureTiptapEditorStore.ts';
import { getCurrentIconChain } from './components/icons/iconSelector.ts';
import { preloadIconChain } from './components/icons/iconSets.ts';
import { configureMeasurementsStore } from './components/measurementsStore/configureMeasurementsStore.ts';
import { initialiseDebugSettingsFromLocalStorage } from './debug/debugUtil.ts';
import { getSessionId } from './device/deviceSessionService.ts';
import { initialiseElementTypes } from './element/initialiseElementTypes.ts';
import { getCachedReduxState } from './offline/cache/getCachedReduxState.ts';
import { getDesktopIntegration } from './platform/environment.ts';
import { isDesktopApp } from './platform/platformDetailsUtils.ts';
import { platformSingleton } from './platform/platformSingleton.ts';
import { checkImportantFeaturePlatformSupport } from './platform/utils/platformSupportUtils.ts';
import { registerServiceWorker } from './registerServiceWorker.ts';
import { reloadWhenCodeIsGone } from './routing/reloadForNewBuild.ts';
import { configureStore } from './store/configureStore.ts';
import { createStoreHistory } from './store/history.ts';
import { preloadNoteFonts } from './theme/preloadNoteFonts.ts';
import { keepCaretOnBoard } from './utils/dom/keepCaretOnBoard.ts';
import { completeKeyCodes } from './utils/keyboard/keyBindings.ts';
import { requestAddressedBoard } from './workspace/initialisation/requestAddressedBoard.ts';

/** In milliseconds. Then the workspace is drawn around an empty board. */
const LONGEST_WAIT_FOR_BOARD = 500;

const mountNode = document.getElementById('app');
if (!mountNode) throw new Error('The page has no element with the id "app"');

// Also when there is none: the shell may still hold a token from before a reload.
getDesktopIntegration()?.setQvToken(getCurrentUserToken() ?? undefined);
if (isDesktopApp(platformSingleton)) {
  // Every edit bears this id. The shell could no longer be asked for it while the page closes with the last text.
  getSessionId();
  mountNode.classList.add('app-electron');
  installScreenshotMode(mountNode);
}
reloadWhenCodeIsGone();
startFirewallProtection();
completeKeyCodes();
keepCaretOnBoard();

// Before any store is made: the settings decide which middlewares it gets.
initialiseDebugSettingsFromLocalStorage();
checkImportantFeaturePlatformSupport();
initialiseElementTypes();

// Not awaited at the top level: a bundle that is loaded on demand imports this one, and would wait for it for ever.
async function start(container: HTMLElement) {
  await loadStoreLoggers();
  const nodeEditorStore = configureTiptapEditorStore();
  const measurementsStore = configureMeasurementsStore();
  const store = configureStore(await getCachedReduxState(), { measurementsStore, nodeEditorStore });
  connectToStore(store);
  registerServiceWorker(store);
  createStoreHistory(store);
  const boardRequest = store.dispatch(requestAddressedBoard(ROUTES));
  // Those of the dark theme and of small windows would otherwise be asked for only after the first render.
  preloadIconChain(getCurrentIconChain(store.getState()));
  preloadNoteFonts();
  // Drawn with its board at once, the page is ready much sooner than after a first drawing without.
  await Promise.race([boardRequest, delay(LONGEST_WAIT_FOR_BOARD)]);

  renderView(container, <Root store={store} measurementsStore={measurementsStore} nodeEditorStore={nodeEditorStore} />);
  // Not at the top level: the browser notes where a message comes from, and would parse the whole bundle again for it.
  logWelcome();
}

void start(mountNode);
