/*
 * Carries signals between the native shell and the page: lifecycle changes enter the store as
 * actions, the user's token goes out to a plugin, safe-area values go to their updater, and a
 * pencil tap becomes a DOM event. Each bridge answers its listener promises, with undefined where
 * the plugin is absent, so that attachBridges can remove them later.
 */
import { getCurrentUserToken } from '../auth/authService.ts';
import { PENCIL_DOUBLE_TAP } from '../hybridApp/hybridAppConstants.ts';
import { getNativePlugin } from '../platform/nativePlugins.ts';
import { updateSafeAreaValues } from '../platform/safeArea/updateSafeAreaValues.ts';
import { type NativeLifecycleStatus, nativeAppLifecycleAction } from './nativeAppLifecycle.ts';
import type { NativeBridge } from './nativeListeners.ts';

export const attachAppLifecycle: NativeBridge = ({ dispatch }) => {
  const app = getNativePlugin('App');
  const report = (status: NativeLifecycleStatus, event: string) => dispatch(nativeAppLifecycleAction(status, event));
  return [
    app?.addListener('appStateChange', ({ isActive }) => report(isActive ? 'active' : 'inactive', 'appStateChange')),
    app?.addListener('pause', () => report('background', 'pause')),
    app?.addListener('resume', () => report('active', 'resume')),
  ];
};

/**
 * Makes no call without a token, so the native side is never handed an empty one.
 */
function handOverToken() {
  const token = getCurrentUserToken();
  if (token) void getNativePlugin('QVToken')?.setQvToken({ token });
}

/**
 * The token goes over at once and again on each resume, so one that has changed in between arrives
 * then.
 */
export const attachTokenHandOff: NativeBridge = () => {
  handOverToken();
  return [getNativePlugin('App')?.addListener('resume', handOverToken)];
};

export const attachSafeArea: NativeBridge = () => {
  const plugin = getNativePlugin('SafeArea');
  // The listener is added only after the first reading has been applied, so that reading cannot
  // overwrite a later change. The chain resolves to the listener's handle, which is what detaching
  // needs.
  const listener = plugin?.currentSafeArea().then((safeArea) => {
    updateSafeAreaValues(safeArea);
    return plugin.addListener('safeAreaChanged', updateSafeAreaValues);
  });
  return [listener];
};

export const attachPencil: NativeBridge = () => [
  getNativePlugin('ApplePencil')?.addListener('applePencilDoubleTap', ({ preferredTapAction }) =>
    document.dispatchEvent(new CustomEvent(PENCIL_DOUBLE_TAP, { detail: preferredTapAction })),
  ),
];
