import { getClientConfig } from './getClientConfig.ts';

const getSiteUrl = (page: string) => `${getClientConfig().marketingUrl ?? '/site'}/${page}`;

export const getHelpCenterUrl = () => getSiteUrl('help');
export const getBoardShareHelpUrl = () => getSiteUrl('help-center-board-share');
export const getSupportUrl = () => getSiteUrl('support');
export const getStatusPageUrl = () => getSiteUrl('status');
export const getRestrictedRegionHelpUrl = () => getSiteUrl('restricted-regions');
export const getTermsOfServiceUrl = () => getSiteUrl('terms');
export const getPrivacyPolicyUrl = () => getSiteUrl('privacy');
