import { useAppSelector } from '../../store/storeHooks.ts';
import { IconDrawing } from './IconDrawing.tsx';
import { ICON_SIZES, type IconSize } from './iconConstants.ts';
import { getCurrentIconChain } from './iconSelector.ts';
import { getIconChain, type IconChain, type IconName } from './iconSets.ts';
import { useDrawing } from './useDrawing.ts';
import './Icon.scss';

const iconLoader = <div className="Icon loading" />;

function useIcon(chain: IconChain, name: IconName) {
  const found = useDrawing(chain, name);
  if (found === 'loading') return iconLoader;
  return found ? <IconDrawing name={name} drawing={found} /> : null;
}

/** The picture of that name for the theme in use; without a `size`, for the grid size in use. */
export function Icon({ name, size }: { name: IconName; size?: IconSize }) {
  const chain = useAppSelector((state) => getCurrentIconChain(state, size));
  return useIcon(chain, name);
}

type FixedThemeIconProps = { name: IconName; iconSize?: IconSize };

/** For places whose ground does not follow the theme. Needs no store. */
export const IconLight = ({ name, iconSize = ICON_SIZES.LARGE }: FixedThemeIconProps) =>
  useIcon(getIconChain(false, iconSize), name);

export const IconDark = ({ name, iconSize = ICON_SIZES.LARGE }: FixedThemeIconProps) =>
  useIcon(getIconChain(true, iconSize), name);
