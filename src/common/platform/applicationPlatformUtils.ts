import { ApplicationPlatform } from './platformTypes.ts';

const PLATFORMS: readonly unknown[] = Object.values(ApplicationPlatform);

export const isApplicationPlatform = (label: unknown): label is ApplicationPlatform => PLATFORMS.includes(label);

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

/** Whether the platform is a phone: a tablet does not count as mobile. */
export const isApplicationPlatformMobile = (label: string | undefined) => PHONE_PLATFORMS.has(label);
