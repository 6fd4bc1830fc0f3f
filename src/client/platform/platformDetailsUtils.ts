import {
  ApplicationType,
  type PlatformDetails,
  PlatformFormFactor,
  PlatformOperatingSystem,
  QuorvineApplicationMode,
} from '#common/platform/platformTypes.ts';

type Details<Field extends keyof PlatformDetails> = Pick<PlatformDetails, Field>;

const NATIVE_APP_TYPES = new Set<ApplicationType>([
  ApplicationType.iphoneCapacitor,
  ApplicationType.ipadCapacitor,
  ApplicationType.androidCapacitor,
  ApplicationType.androidTabletCapacitor,
]);

const PWA_TYPES = new Set<ApplicationType>([
  ApplicationType.iphonePwa,
  ApplicationType.ipadPwa,
  ApplicationType.androidPhonePwa,
  ApplicationType.androidTabletPwa,
  ApplicationType.macPwa,
  ApplicationType.windowsPwa,
]);

/** The web page, installed by the browser as an application. */
export const isPlatformPwa = ({ appType }: Details<'appType'>) => PWA_TYPES.has(appType);

export const isDesktopApp = ({ appType }: Details<'appType'>) => appType === ApplicationType.electronMac;

/** The native phone and tablet apps; not the desktop application. */
export const isPlatformNativeApp = ({ appType }: Details<'appType'>) => NATIVE_APP_TYPES.has(appType);

export const isPlatformIframe = ({ appType }: Details<'appType'>) => appType === ApplicationType.iframe;

export const isPlatformPhone = ({ formFactor }: Details<'formFactor'>) => formFactor === PlatformFormFactor.phone;

export const isPlatformTablet = ({ formFactor }: Details<'formFactor'>) => formFactor === PlatformFormFactor.tablet;

export const isPlatformMac = ({ os }: Details<'os'>) => os === PlatformOperatingSystem.macOS;

export const isPlatformIos = ({ os }: Details<'os'>) => os === PlatformOperatingSystem.iOS;

export const isPlatformDesktopAppMode = ({ appMode }: Details<'appMode'>) =>
  appMode === QuorvineApplicationMode.desktop;

/** Where the interface is loaded from the application's own files, the route stands in the address's fragment. */
export const isHashHistoryPlatform = (details: Details<'appType'>) =>
  isDesktopApp(details) || isPlatformNativeApp(details);
