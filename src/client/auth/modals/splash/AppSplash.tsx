import { Icon } from '#client/components/icons/Icon.tsx';
import { useLockScreenOrientationPortrait } from '#client/platform/screenOrientation/useLockScreenOrientationPortrait.ts';
import { Link } from '#client/routing/Link.tsx';
import type { RouteLocation } from '#client/routing/locationUtils.ts';
import { ROUTE_PATHS } from '#client/routing/routePaths.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { selectIsSplashVisible } from './splashSelector.ts';
import './AppSplash.scss';

/** What a guest sees first on a phone or tablet. */
export function AppSplash({ location }: { location: RouteLocation }) {
  const isVisible = useAppSelector((state) => selectIsSplashVisible(state, location));
  useLockScreenOrientationPortrait(isVisible);
  if (!isVisible) return null;

  return (
    <div className="AppSplash">
      <div className="mascot" />
      <section className="logo">
        <Icon name="quorvine-logo-small" />
        <h1>Quorvine</h1>
      </section>
      <h2>
        Get organised. <br />
        Stay creative.
      </h2>
      <div className="spacer" />
      <Link className="Button StyledButton row primary" to={ROUTE_PATHS.LOGIN + location.search}>
        Log in
      </Link>
      <Link className="Button StyledButton row secondary" to={ROUTE_PATHS.REGISTER + location.search}>
        Sign up
      </Link>
    </div>
  );
}
