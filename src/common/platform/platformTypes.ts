// These texts are stored in element records, sent to the service and spelled into class names.

export const PlatformType = {
  windows: 'windows',
  mac: 'mac',
  unix: 'unix',
  linux: 'linux',
  ipad: 'ipad',
  iphone: 'iphone',
  ipod: 'ipod',
  android: 'android',
  unknown: 'unknown',
} as const;
export type PlatformType = (typeof PlatformType)[keyof typeof PlatformType];

export const PlatformFormFactor = {
  phone: 'phone',
  tablet: 'tablet',
  desktop: 'desktop',
} as const;
export type PlatformFormFactor = (typeof PlatformFormFactor)[keyof typeof PlatformFormFactor];

export const PlatformOperatingSystem = {
  windows: 'windows',
  iOS: 'iOS',
  macOS: 'macOS',
  android: 'android',
  other: 'other',
} as const;
export type PlatformOperatingSystem = (typeof PlatformOperatingSystem)[keyof typeof PlatformOperatingSystem];

/** The layout in use, whatever the device. */
export const QuorvineApplicationMode = {
  desktop: 'desktop',
  mobile: 'mobile',
} as const;
export type QuorvineApplicationMode = (typeof QuorvineApplicationMode)[keyof typeof QuorvineApplicationMode];

export const BrowserEngine = {
  safari: 'safari',
  chrome: 'chrome',
  firefox: 'firefox',
  edge: 'edge',
  androidChrome: 'android-chrome',
  iosSafari: 'ios-safari',
  unknown: 'unknown',
} as const;
export type BrowserEngine = (typeof BrowserEngine)[keyof typeof BrowserEngine];

/** `electronMac` is the desktop application on every operating system. */
export const ApplicationType = {
  web: 'web',
  iframe: 'iframe',
  windowsPwa: 'windows-pwa',
  macPwa: 'mac-pwa',
  electronMac: 'electron-mac',
  iphoneCapacitor: 'iphone-capacitor',
  iphoneSwift: 'iphone-swift',
  iphonePwa: 'iphone-pwa',
  androidCapacitor: 'android-capacitor',
  androidTabletCapacitor: 'android-tablet-capacitor',
  androidFlutter: 'android-flutter',
  androidPhonePwa: 'android-phone-pwa',
  androidTabletPwa: 'android-tablet-pwa',
  ipadCapacitor: 'ipad-capacitor',
  ipadSwift: 'ipad-swift',
  ipadPwa: 'ipad-pwa',
} as const;
export type ApplicationType = (typeof ApplicationType)[keyof typeof ApplicationType];

/** The label in an element's `meta.platform`. Only old records carry the deprecated ones. */
export const ApplicationPlatform = {
  WEB_DEPRECATED: 'WEB',
  PWA_DEPRECATED: 'PWA',
  MAC_DESKTOP_APP_DEPRECATED: 'MAC_DESKTOP_APP',
  IPAD_DEPRECATED: 'iPad',
  IPHONE_DEPRECATED: 'IPHONE',
  ANDROID_DEPRECATED: 'ANDROID',
  iphoneApp: 'iPhone app',
  ipadApp: 'iPad app',
  androidPhoneApp: 'Android phone app',
  androidTabletApp: 'Android tablet app',
  macAppElectron: 'Mac app (electron)',
  windowsPwa: 'Windows PWA',
  macPwa: 'Mac PWA',
  iphonePwa: 'iPhone PWA',
  ipadPwa: 'iPad PWA',
  androidPhonePwa: 'Android phone PWA',
  androidTabletPwa: 'Android tablet PWA',
  desktopWeb: 'Desktop web',
  iphoneWeb: 'iPhone web',
  ipadWeb: 'iPad web',
  androidPhoneWeb: 'Android phone web',
  androidTabletWeb: 'Android tablet web',
  conflict: 'CONFLICT',
  none: 'none',
} as const;
export type ApplicationPlatform = (typeof ApplicationPlatform)[keyof typeof ApplicationPlatform];

export type PlatformFeatures = {
  isTouch: boolean;
  isRetina: boolean;
  supportsMouse: boolean;
  supportsWebSockets: boolean;
  supportsSvg: boolean;
  supportsContentEditable: boolean;
  supportsLocalStorage: boolean;
  supportsIndexedDb: boolean;
  supportsWorker: boolean;
  supportsServiceWorker: boolean;
};

export type PlatformDetails = {
  appType: ApplicationType;
  appMode: QuorvineApplicationMode;
  type: PlatformType;
  formFactor: PlatformFormFactor;
  os: PlatformOperatingSystem;
  /** "ios" or "android" inside a native app, else "web". */
  capacitorPlatform: string;
  applicationPlatform: ApplicationPlatform;
  userAgent: string;
  browserEngine: BrowserEngine;
  appVersion: string | null;
  /** Only native apps have a build number. */
  appBuild: string | null;
  initialScreenWidth: number;
  initialScreenHeight: number;
  initialDevicePixelRatio: number;
  screenOrientation: string;
  features: PlatformFeatures;
};
