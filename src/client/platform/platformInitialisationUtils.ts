import {
  ApplicationPlatform,
  ApplicationType,
  BrowserEngine,
  type PlatformDetails,
  PlatformFormFactor,
  PlatformOperatingSystem,
  PlatformType,
  QuorvineApplicationMode,
} from '#common/platform/platformTypes.ts';
import { getClientConfig } from '../utils/getClientConfig.ts';
import { getPageWindow, hostGlobals } from './environment.ts';
import { getLastAppMode, isMobileGridSizeStored } from './platformAppModeUtils.ts';
import { getIsElectronMac, isInIFrame, isIosPwa, isNonIosDevicePwa } from './platformAppTypeUtils.ts';
import {
  getUserAgent,
  isChromeUserAgent,
  isEdgeUserAgent,
  isFirefoxUserAgent,
  isTabletUserAgent,
} from './platformBrowserUtils.ts';
import { isPlatformNativeApp } from './platformDetailsUtils.ts';
import { getPlatformFeatures } from './platformFeatureUtils.ts';

const DEFAULT_SCREEN_WIDTH = 2000;
const DEFAULT_SCREEN_HEIGHT = 1000;
const DEFAULT_ORIENTATION = 'portrait-primary';
const MIN_TABLET_WIDTH = 600;
/** Up to this length of its longer side, a touch screen gets the grid of the mobile layout. */
const MAX_MOBILE_TOUCH_SCREEN = 1000;
const NOT_NATIVE = 'web';

type Device = {
  userAgent: string;
  browserAppVersion: string | undefined;
  screenWidth: number;
  screenHeight: number;
  isTouch: boolean;
  devicePixelRatio: number;
};

const hasHandheldScreen = ({ isTouch, devicePixelRatio, screenWidth, screenHeight }: Device) =>
  isTouch &&
  devicePixelRatio > 1 &&
  Math.min(screenWidth, screenHeight) < 800 &&
  Math.max(screenWidth, screenHeight) < 1300;

function getPlatformType(device: Device): PlatformType {
  const { userAgent, browserAppVersion = '', isTouch } = device;
  if (!userAgent) return PlatformType.unknown;
  if (/ipad/i.test(userAgent)) return PlatformType.ipad;
  if (/iphone/i.test(userAgent)) return PlatformType.iphone;
  if (/ipod/i.test(userAgent)) return PlatformType.ipod;
  if (/android/i.test(userAgent)) return PlatformType.android;

  if (browserAppVersion.includes('Win')) return PlatformType.windows;
  // Asking for the desktop site, an iPad poses as a Mac and an Android device as X11.
  if (browserAppVersion.includes('Mac')) return isTouch ? PlatformType.ipad : PlatformType.mac;
  if (browserAppVersion.includes('X11')) return hasHandheldScreen(device) ? PlatformType.android : PlatformType.unix;
  return browserAppVersion.includes('Linux') ? PlatformType.linux : PlatformType.unknown;
}

function getFormFactor(userAgent: string, type: PlatformType, screenWidth: number): PlatformFormFactor {
  if (type === PlatformType.iphone || type === PlatformType.ipod) return PlatformFormFactor.phone;
  if (type === PlatformType.ipad || isTabletUserAgent(userAgent)) return PlatformFormFactor.tablet;
  if (type !== PlatformType.android) return PlatformFormFactor.desktop;
  return screenWidth < MIN_TABLET_WIDTH ? PlatformFormFactor.phone : PlatformFormFactor.tablet;
}

const getCapacitorPlatform = () => hostGlobals.Capacitor?.getPlatform() ?? NOT_NATIVE;

function getInitialAppMode(formFactor: PlatformFormFactor, device: Device): QuorvineApplicationMode {
  const { desktop, mobile } = QuorvineApplicationMode;
  if (getCapacitorPlatform() !== NOT_NATIVE) return formFactor === PlatformFormFactor.tablet ? desktop : mobile;
  const isSmall = device.isTouch && Math.max(device.screenWidth, device.screenHeight) <= MAX_MOBILE_TOUCH_SCREEN;
  const isMobile = formFactor === PlatformFormFactor.phone || isSmall || isMobileGridSizeStored();
  return getLastAppMode() ?? (isMobile ? mobile : desktop);
}

const OPERATING_SYSTEMS: Partial<Record<PlatformType, PlatformOperatingSystem>> = {
  [PlatformType.windows]: PlatformOperatingSystem.windows,
  [PlatformType.mac]: PlatformOperatingSystem.macOS,
  [PlatformType.iphone]: PlatformOperatingSystem.iOS,
  [PlatformType.ipod]: PlatformOperatingSystem.iOS,
  [PlatformType.ipad]: PlatformOperatingSystem.iOS,
  [PlatformType.android]: PlatformOperatingSystem.android,
};

const getInitialOperatingSystem = (type: PlatformType) => OPERATING_SYSTEMS[type] ?? PlatformOperatingSystem.other;

function getInitialBrowserEngineType(userAgent: string, hasSafariObject: boolean, type: PlatformType): BrowserEngine {
  if (hasSafariObject) return BrowserEngine.safari;
  if (type === PlatformType.iphone || type === PlatformType.ipad) return BrowserEngine.iosSafari;
  if (isChromeUserAgent(userAgent))
    return type === PlatformType.android ? BrowserEngine.androidChrome : BrowserEngine.chrome;
  if (isFirefoxUserAgent(userAgent)) return BrowserEngine.firefox;
  return isEdgeUserAgent(userAgent) ? BrowserEngine.edge : BrowserEngine.unknown;
}

function getInstalledWebAppType(type: PlatformType, formFactor: PlatformFormFactor): ApplicationType | undefined {
  if (isIosPwa() && type === PlatformType.ipad) return ApplicationType.ipadPwa;
  if (isIosPwa() && type === PlatformType.iphone) return ApplicationType.iphonePwa;
  if (!isNonIosDevicePwa()) return undefined;
  if (formFactor === PlatformFormFactor.phone) return ApplicationType.androidPhonePwa;
  if (formFactor === PlatformFormFactor.tablet) return ApplicationType.androidTabletPwa;
  if (type === PlatformType.windows) return ApplicationType.windowsPwa;
  return type === PlatformType.mac ? ApplicationType.macPwa : undefined;
}

export function getApplicationType(
  capacitorPlatform: string,
  type: PlatformType,
  formFactor: PlatformFormFactor,
): ApplicationType {
  // The desktop window is looked for first, because its display mode is that of an installed web app.
  if (getIsElectronMac()) return ApplicationType.electronMac;

  const installedWebAppType = getInstalledWebAppType(type, formFactor);
  if (installedWebAppType) return installedWebAppType;

  if (capacitorPlatform === 'ios')
    return type === PlatformType.ipad ? ApplicationType.ipadCapacitor : ApplicationType.iphoneCapacitor;
  if (capacitorPlatform === 'android') {
    return formFactor === PlatformFormFactor.tablet
      ? ApplicationType.androidTabletCapacitor
      : ApplicationType.androidCapacitor;
  }
  return isInIFrame() ? ApplicationType.iframe : ApplicationType.web;
}

function getAppVersionInfo(appType: ApplicationType): Pick<PlatformDetails, 'appVersion' | 'appBuild'> {
  if (!isPlatformNativeApp({ appType })) return { appVersion: getClientConfig().appVersion ?? null, appBuild: null };
  const nativeApp = hostGlobals.__quorvineCapacitor;
  return { appVersion: nativeApp?.getAppVersion() ?? null, appBuild: nativeApp?.getAppBuild() ?? null };
}

const APP_LABELS: Partial<Record<ApplicationType, ApplicationPlatform>> = {
  [ApplicationType.iphoneSwift]: ApplicationPlatform.iphoneApp,
  [ApplicationType.iphoneCapacitor]: ApplicationPlatform.iphoneApp,
  [ApplicationType.ipadSwift]: ApplicationPlatform.ipadApp,
  [ApplicationType.ipadCapacitor]: ApplicationPlatform.ipadApp,
  [ApplicationType.androidFlutter]: ApplicationPlatform.androidPhoneApp,
  [ApplicationType.androidCapacitor]: ApplicationPlatform.androidPhoneApp,
  [ApplicationType.androidTabletCapacitor]: ApplicationPlatform.androidTabletApp,
  [ApplicationType.electronMac]: ApplicationPlatform.macAppElectron,
  [ApplicationType.iphonePwa]: ApplicationPlatform.iphonePwa,
  [ApplicationType.ipadPwa]: ApplicationPlatform.ipadPwa,
  [ApplicationType.androidPhonePwa]: ApplicationPlatform.androidPhonePwa,
  [ApplicationType.androidTabletPwa]: ApplicationPlatform.androidTabletPwa,
  [ApplicationType.macPwa]: ApplicationPlatform.macPwa,
  [ApplicationType.windowsPwa]: ApplicationPlatform.windowsPwa,
};

function getWebLabel(os: PlatformOperatingSystem, formFactor: PlatformFormFactor): ApplicationPlatform | undefined {
  if (formFactor === PlatformFormFactor.desktop) return ApplicationPlatform.desktopWeb;
  const isPhone = formFactor === PlatformFormFactor.phone;
  if (os === PlatformOperatingSystem.iOS) return isPhone ? ApplicationPlatform.iphoneWeb : ApplicationPlatform.ipadWeb;
  if (os === PlatformOperatingSystem.android)
    return isPhone ? ApplicationPlatform.androidPhoneWeb : ApplicationPlatform.androidTabletWeb;
  return undefined;
}

function getApplicationPlatform(
  os: PlatformOperatingSystem,
  formFactor: PlatformFormFactor,
  appType: ApplicationType,
): ApplicationPlatform {
  const label = APP_LABELS[appType] ?? getWebLabel(os, formFactor);
  if (!label) console.error('Unable to create platform string, returning none', { os, formFactor, appType });
  return label ?? ApplicationPlatform.none;
}

export function getScreenOrientation(formFactor: PlatformFormFactor, appMode: QuorvineApplicationMode): string {
  if (formFactor === PlatformFormFactor.desktop && appMode === QuorvineApplicationMode.mobile)
    return DEFAULT_ORIENTATION;
  return getPageWindow()?.screen.orientation?.type ?? DEFAULT_ORIENTATION;
}

function readDevice(isTouch: boolean): Device {
  const page = getPageWindow();
  return {
    userAgent: getUserAgent(),
    browserAppVersion: page?.navigator.appVersion,
    screenWidth: page?.screen.width || DEFAULT_SCREEN_WIDTH,
    screenHeight: page?.screen.height || DEFAULT_SCREEN_HEIGHT,
    devicePixelRatio: page?.devicePixelRatio || 1,
    isTouch,
  };
}

export function getInitialPlatformDetails(): PlatformDetails {
  const features = getPlatformFeatures();
  const device = readDevice(features.isTouch);
  const capacitorPlatform = getCapacitorPlatform();
  const type = getPlatformType(device);
  const formFactor = getFormFactor(device.userAgent, type, device.screenWidth);
  const appMode = getInitialAppMode(formFactor, device);
  const appType = getApplicationType(capacitorPlatform, type, formFactor);
  const os = getInitialOperatingSystem(type);

  return {
    appType,
    appMode,
    type,
    formFactor,
    os,
    capacitorPlatform,
    applicationPlatform: getApplicationPlatform(os, formFactor, appType),
    userAgent: device.userAgent,
    browserEngine: getInitialBrowserEngineType(device.userAgent, 'safari' in globalThis, type),
    ...getAppVersionInfo(appType),
    initialScreenWidth: device.screenWidth,
    initialScreenHeight: device.screenHeight,
    initialDevicePixelRatio: device.devicePixelRatio,
    screenOrientation: getScreenOrientation(formFactor, appMode),
    features,
  };
}
