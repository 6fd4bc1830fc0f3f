import { useEffect } from 'react';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { getCurrentUser, getCurrentUserId, getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import {
  hideOneTrustBanner,
  setOneTrustConsentModel,
  setOneTrustStatus,
  showOneTrustBanner,
} from './oneTrustActions.ts';
import { ONE_TRUST_STATUS } from './oneTrustConstants.ts';
import { getOneTrustStatus, getShowMandatoryCookieBanner, getShowOneTrustBanner } from './oneTrustSelectors.ts';
import {
  addCookieBannerPageOverlay,
  getKitConsentModel,
  isCookieBannerOpen,
  removeCookieBannerPageOverlay,
} from './oneTrustUtils.ts';
import { useOneTrustLoader } from './useOneTrustLoader.ts';
import './OneTrustManager.scss';

/** In milliseconds. */
const ANSWER_POLL_TIME = 200;

/** Mirrors what the consent service shows into the store, and darkens the page behind a banner that needs an answer. */
export function OneTrustManager() {
  const dispatch = useAppDispatch();
  const isGuest = useAppSelector(getCurrentUserIsGuest);
  const userId = useAppSelector(getCurrentUserId);
  const userOTToken = useAppSelector((state) => getCurrentUser(state).get('oneTrustToken'));
  const storedStatus = useAppSelector(getOneTrustStatus);
  const isBannerShown = useAppSelector(getShowOneTrustBanner);
  const isAnswerNeeded = useAppSelector(getShowMandatoryCookieBanner);
  const status = useOneTrustLoader({ isGuest, userId, userOTToken });

  // The status is told again after a sign-out, which resets the store while the script stays.
  useEffect(() => {
    if (storedStatus === status) return;
    if (status === ONE_TRUST_STATUS.INITIALISED) {
      // The model and the banner go first: otherwise, whatever waits for an answer would take it for given.
      const consentModel = getKitConsentModel();
      if (consentModel) dispatch(setOneTrustConsentModel(consentModel));
      if (isCookieBannerOpen()) dispatch(showOneTrustBanner());
    }
    dispatch(setOneTrustStatus(status));
  }, [dispatch, status, storedStatus]);

  useEffect(() => {
    if (!isBannerShown) return undefined;
    const timer = setInterval(() => !isCookieBannerOpen() && dispatch(hideOneTrustBanner()), ANSWER_POLL_TIME);
    return () => clearInterval(timer);
  }, [dispatch, isBannerShown]);

  useEffect(() => {
    if (!isAnswerNeeded) return undefined;
    addCookieBannerPageOverlay();
    return removeCookieBannerPageOverlay;
  }, [isAnswerNeeded]);

  return null;
}
