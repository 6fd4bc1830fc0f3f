import { Icon } from '#client/components/icons/Icon.tsx';
import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { isPlatformIframe } from '#client/platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '#client/platform/platformSelector.ts';
import { lazyView } from '#client/routing/lazyView.tsx';
import { buildBoardUrl } from '#client/routing/routePaths.ts';
import { getUrlPermissionId } from '#client/routing/routingSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUserIsGuest } from '#client/user/currentUserSelector.ts';
import { buildPublicSiteUrl } from './buildPublicSiteUrl.ts';
import './MadeWithQuorvineUtil.scss';

const SignUpToQuorvineButton = lazyView(
  () => import('./signUpButton/SignUpToQuorvineButton.tsx'),
  'SignUpToQuorvineButton',
);

function OpenInQuorvineUtil() {
  const boardId = useAppSelector(getCurrentBoardId) ?? '';
  const permissionId = useAppSelector(getUrlPermissionId);

  return (
    <div className="OpenInQuorvineUtil CurrentBoardHeaderUtil">
      <a href={buildBoardUrl({ boardId, permissionId })} target="_blank" rel="noopener noreferrer nofollow">
        Open in Quorvine <Icon name="chevron-right-orange" />
      </a>
    </div>
  );
}

/** Stands in for the tools row, which guests and embedded boards do not get. */
export function MadeWithQuorvineUtil() {
  const platformDetails = useAppSelector(getPlatformDetailsSelector);
  const isGuest = useAppSelector(getCurrentUserIsGuest);
  if (isPlatformIframe(platformDetails)) return <OpenInQuorvineUtil />;
  if (!isGuest) return null;

  return (
    <>
      <div className="MadeWithQuorvineUtil CurrentBoardHeaderUtil">
        Made with&nbsp;
        <a href={buildPublicSiteUrl(platformDetails)} rel="noopener nofollow">
          Quorvine
        </a>
      </div>
      <SignUpToQuorvineButton />
    </>
  );
}
