import type { PlatformDetails } from '#common/platform/platformTypes.ts';

const SUPPORTED_BROWSER_REGEX = /Safari|Chrome|Firefox|iPhone|iPad/;
// "Edge" is the old engine only: the present browser calls itself "Edg".
const UNSUPPORTED_BROWSER_REGEX = /Edge|MSIE|rv:11(?!\d)/;

export const getIsSupportedUserAgent = (userAgent = '') =>
  SUPPORTED_BROWSER_REGEX.test(userAgent) && !UNSUPPORTED_BROWSER_REGEX.test(userAgent);

export const shouldShowUnsupportedBrowserWarning = ({ userAgent, features }: PlatformDetails) =>
  !(
    getIsSupportedUserAgent(userAgent) &&
    features.supportsSvg &&
    features.supportsContentEditable &&
    features.supportsWebSockets
  );
