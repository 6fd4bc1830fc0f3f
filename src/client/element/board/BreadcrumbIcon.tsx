import { getIsLowContrastColorWithInterface } from '#common/colors/colorComparisonUtil.ts';
import { ICON_VIEW_COLORS } from '#common/colors/colorConstants.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getColor } from '#common/elements/utils/elementPropertyUtils.ts';
import { TransitionGroup } from '../../components/animations/TransitionGroup.tsx';
import { Icon } from '../../components/icons/Icon.tsx';
import { Spinner } from '../../components/loaders/Spinner.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getThemeIsDarkMode } from '../../theme/themeSelector.ts';
import { classNames } from '../../utils/classNames.ts';
import { getColorCssValue } from '../utils/elementColorStyleUtils.ts';
import './BreadcrumbIcon.scss';

type BreadcrumbIconProps = { element: MaybeElement; isRoot?: boolean; isLoading?: boolean };

export function BreadcrumbIcon({ element, isRoot, isLoading }: BreadcrumbIconProps) {
  const isDarkModeTheme = useAppSelector(getThemeIsDarkMode);
  if (!element && !isRoot) return null;

  const color = getColor(element);
  const background = isRoot ? 'transparent' : (getColorCssValue(color, ICON_VIEW_COLORS) ?? undefined);
  const isLowContrast = !isRoot && background && getIsLowContrastColorWithInterface(color, isDarkModeTheme);

  return (
    <span
      className={classNames('BreadcrumbIcon', { loading: isLoading, 'low-contrast': isLowContrast })}
      style={{ background }}
    >
      {isRoot && <Icon name="quorvine-logo-small" />}
      <TransitionGroup name="scale" timeout={300} appear>
        {isLoading && <Spinner key="spinner" strokeWeightMultiplier={2} />}
      </TransitionGroup>
    </span>
  );
}
