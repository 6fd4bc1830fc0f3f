import { ApplicationPlatform } from './platformTypes.ts';

const PHONE_PLATFORMS = new Set<string | undefined>([
  ApplicationPlatform.IPHONE_DEPRECATED,
  ApplicationPlatform.iphoneApp,
  ApplicationPlatform.iphoneWeb,
  ApplicationPlatform.iphonePwa,
  ApplicationPlatform.ANDROID_DEPRECATED,
  ApplicationPlatform.androidPhoneApp,
  ApplicationPlatform.androidPhoneWeb,
  ApplicationPlatform.androidPhonePwa,
]);

/** Phones only: a tablet does not count as mobile. */
export const isApplicationPlatformMobile = (label: string | undefined) => PHONE_PLATFORMS.has(label);
