import { memoize } from 'es-toolkit';
import { useAppSelector } from '../../store/storeHooks.ts';
import type { Drawing } from './drawing.ts';
import { IconDrawing } from './IconDrawing.tsx';
import { ICON_SIZES, type IconSize } from './iconConstants.ts';
import { getCurrentIconChain } from './iconSelector.ts';
import { getIconChain, type IconChain, type IconName } from './iconSets.ts';
import { lightLargeIcons } from './light/large/index.ts';
import { useDrawing } from './useDrawing.ts';
import './Icon.scss';

/** Keeps the place of a picture that is still to come. */
const getPlaceholder = memoize((name: IconName): Drawing => ({ ...lightLargeIcons[name], shapes: [] }));

function useIcon(chain: IconChain, name: IconName) {
  const found = useDrawing(chain, name);
  if (found === 'loading') return <IconDrawing name="loading" drawing={getPlaceholder(name)} />;
  return found ? <IconDrawing name={name} drawing={found} /> : null;
}

/** The picture of that name for the theme in use; without a `size`, for the grid size in use. */
export function Icon({ name, size }: { name: IconName; size?: IconSize }) {
  const chain = useAppSelector((state) => getCurrentIconChain(state, size));
  return useIcon(chain, name);
}

type FixedThemeIconProps = { name: IconName; iconSize?: IconSize };

/** Draws an icon on a ground that does not follow the theme. Needs no store. */
export const IconLight = ({ name, iconSize = ICON_SIZES.LARGE }: FixedThemeIconProps) =>
  useIcon(getIconChain(false, iconSize), name);

export const IconDark = ({ name, iconSize = ICON_SIZES.LARGE }: FixedThemeIconProps) =>
  useIcon(getIconChain(true, iconSize), name);
