import type { AppAction } from '#common/actions/actionTypes.ts';
import { createFlatBatch, flattenBatch, isBatchAction } from '#common/actions/batchActions.ts';
import { initialisationReducer } from '../app/initialisation/initialisationReducer.ts';
import { canvasReducer } from '../canvas/store/canvasReducer.ts';
import { cmsReducer } from '../cms/cmsReducer.ts';
import { collisionReducer } from '../components/collision/collisionReducer.ts';
import { modalReducer } from '../components/modal/modalReducer.ts';
import { popupReducer } from '../components/popupPanel/popupReducer.ts';
import { tooltipReducer } from '../components/tooltips/tooltipReducer.ts';
import { currentBoardIdReducer } from '../currentBoard/currentBoardIdReducer.ts';
import { attachmentsReducer } from '../element/attachments/attachmentsReducer.ts';
import { boardHierarchyReducer } from '../element/board/hierarchy/boardHierarchyReducer.ts';
import { boardSummariesReducer } from '../element/board/summary/boardSummariesReducer.ts';
import { cloneInstancesReducer } from '../element/clone/cloneInstancesReducer.ts';
import { commentsInputReducer } from '../element/comment/store/commentsInputReducer.ts';
import { annotationReducer } from '../element/drawing/annotation/annotationReducer.ts';
import { elementDuplicateReducer } from '../element/duplicate/elementDuplicateReducer.ts';
import { currentlyEditingReducer } from '../element/editing/currentlyEditingReducer.ts';
import { elementFilterReducer } from '../element/elementFilter/elementFilterReducer.ts';
import { resizingReducer } from '../element/resizing/resizingReducer.ts';
import { selectionReducer } from '../element/selection/selectionReducer.ts';
import { focusReducer } from '../focus/focusReducer.ts';
import { hybridAppReducer } from '../hybridApp/hybridAppReducer.ts';
import { sheetReducer } from '../mobile/structural/sheet/sheetReducer.ts';
import { crashRecoveryReducer } from '../nativeBridges/crashRecovery/crashRecoveryReducer.ts';
import { nativeAppLifecycleReducer } from '../nativeBridges/nativeAppLifecycle.ts';
import { appServerReconnectionReducer } from '../offline/appServerConnection/appServerReconnectionReducer.ts';
import { appVisibilityReducer } from '../offline/appVisibility/appVisibilityReducer.ts';
import { isDesktopApp, isPlatformNativeApp } from '../platform/platformDetailsUtils.ts';
import { platformSingleton } from '../platform/platformSingleton.ts';
import { pwaAppReducer } from '../pwaApp/pwaAppReducer.ts';
import { sessionReducer } from '../session/sessionReducer.ts';
import { combineSlices, type StateOf } from '../store/combineSlices.ts';
import { themeReducer } from '../theme/themeReducer.ts';
import { interfaceSettingsReducer } from '../user/account/interfaceSettings/interfaceSettingsReducer.ts';
import { clientDataReducer } from '../user/clientDataReducer.ts';
import { userContactsReducer } from '../user/contacts/userContactsReducer.ts';
import { currentUserReducer } from '../user/currentUserReducer.ts';
import { navigationHistoryReducer } from '../user/navigationHistory/navigationHistoryReducer.ts';
import { draggingReducer } from '../utils/dnd/draggingReducer.ts';
import { modifierKeyReducer } from '../utils/dnd/modifierKeys/modifierKeyReducer.ts';
import { gridReducer } from '../utils/grid/gridReducer.ts';
import { socketConnectionReducer } from '../utils/socket/socketConnectionReducer.ts';
import { versionReducer } from '../version/versionReducer.ts';
import { boardPreviewReducer } from '../workspace/boardPreview/boardPreviewReducer.ts';
import { onboardingReducer } from '../workspace/onboarding/onboardingReducer.ts';
import { presentationReducer } from '../workspace/presentation/presentationReducer.ts';
import { previewReducer } from '../workspace/preview/previewReducer.ts';
import { electronReducer } from './electronReducer.ts';
import { reachesAppSlices } from './remoteActionFilter.ts';

const desktopReducers = { electron: electronReducer, hybridApp: hybridAppReducer };
const webReducers = { version: versionReducer, pwaApp: pwaAppReducer };
const platformReducers: Partial<typeof desktopReducers & typeof webReducers> = isDesktopApp(platformSingleton)
  ? desktopReducers
  : webReducers;
const nativeReducers = { nativeApp: nativeAppLifecycleReducer, crashRecovery: crashRecoveryReducer };
const hostReducers: Partial<typeof nativeReducers> = isPlatformNativeApp(platformSingleton) ? nativeReducers : {};

/** The slices that hold what this user is doing. Other people's actions do not reach them. */
const reducersMap = {
  initialised: initialisationReducer,
  currentBoardId: currentBoardIdReducer,
  currentlyEditing: currentlyEditingReducer,
  currentFocus: focusReducer,
  dragModifierKeys: modifierKeyReducer,
  selection: selectionReducer,
  annotation: annotationReducer,
  resizing: resizingReducer,
  collision: collisionReducer,
  attachments: attachmentsReducer,
  duplications: elementDuplicateReducer,
  cloneInstances: cloneInstancesReducer,
  gridSize: gridReducer,
  theme: themeReducer,
  interfaceSettings: interfaceSettingsReducer,
  currentUser: currentUserReducer,
  clientData: clientDataReducer,
  dragging: draggingReducer,
  boardSummaries: boardSummariesReducer,
  boardHierarchies: boardHierarchyReducer,
  socketConnection: socketConnectionReducer,
  serverReconnection: appServerReconnectionReducer,
  appVisibility: appVisibilityReducer,
  popup: popupReducer,
  modal: modalReducer,
  sheet: sheetReducer,
  tooltip: tooltipReducer,
  onboarding: onboardingReducer,
  cms: cmsReducer,
  elementFilter: elementFilterReducer,
  canvas: canvasReducer,
  preview: previewReducer,
  boardPreview: boardPreviewReducer,
  presentation: presentationReducer,
  session: sessionReducer,
  navigationHistory: navigationHistoryReducer,
  commentsInput: commentsInputReducer,
  userContacts: userContactsReducer,
  ...platformReducers,
  ...hostReducers,
};

export type AppState = StateOf<typeof reducersMap>;

const appReducer = combineSlices(reducersMap);

export function clientAppReducer(state: AppState | undefined, action: AppAction): AppState {
  if (!state || !isBatchAction(action))
    return !state || reachesAppSlices(action, state) ? appReducer(state, action) : state;
  const actions = flattenBatch(action).filter((member) => reachesAppSlices(member, state));
  return actions.length > 0 ? appReducer(state, createFlatBatch(actions)) : state;
}
