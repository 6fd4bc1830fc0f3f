import { useEffect } from 'react';
import { NewWindowLink } from '#client/auth/NewWindowLink.tsx';
import { CmsEntityId } from '#client/cms/cmsConstants.ts';
import { getCmsData } from '#client/cms/cmsSelector.ts';
import { fetchCmsData } from '#client/cms/cmsService.ts';
import { isDesktopApp } from '#client/platform/platformDetailsUtils.ts';
import { platformSingleton } from '#client/platform/platformSingleton.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUserLocale } from '#client/user/userLocaleSelector.ts';
import { getClientConfig } from '#client/utils/getClientConfig.ts';
import { ignoreFetchFailure } from '#client/utils/services/http/asyncResource/asyncResource.ts';
import type { Release } from '#common/api/cmsApi.ts';
import { asObject } from '#common/utils/immutableHelper.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';

const getReleaseInfoSelector = createShallowSelector(
  getCmsData(CmsEntityId.RELEASES),
  (releases) => asObject<Release[] | undefined>(releases)?.[0],
);

/** The newest release. Draws nothing until it is known. */
export function ReleaseNotes() {
  const dispatch = useAppDispatch();
  const release = useAppSelector(getReleaseInfoSelector);
  const locale = useAppSelector(getCurrentUserLocale);
  const isMissing = !release;

  useEffect(() => {
    const platform = isDesktopApp(platformSingleton) ? 'MacOS' : 'Web';
    if (isMissing) dispatch(fetchCmsData(CmsEntityId.RELEASES)({ platform })).catch(ignoreFetchFailure);
  }, [dispatch, isMissing]);

  if (!release) return null;
  const day = new Date(release.date).toLocaleDateString(locale, { dateStyle: 'medium', timeZone: 'UTC' });

  return (
    <section className="ReleaseNotes">
      <div className="date">What's new · {day}</div>
      <h3>{release.title}</h3>
      <p>{release.body}</p>
      <NewWindowLink href={getClientConfig().apiRoot + release.url}>Release notes</NewWindowLink>
    </section>
  );
}
