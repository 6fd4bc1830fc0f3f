import { FileType } from '#common/files/fileKinds.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getThemeIsDarkMode } from '../../theme/themeSelector.ts';
import { classNames } from '../../utils/classNames.ts';
import { drawing } from '../icons/drawing.ts';
import { IconDrawing } from '../icons/IconDrawing.tsx';
import { lazyIconSet } from '../icons/iconSets.ts';
import { useDrawing } from '../icons/useDrawing.ts';
import { type FileIconStyle, type FileIconTheme, getFileIconKey, getFileIconName } from './fileIconUtils.ts';
import type { FileIconName } from './icons/marks.ts';
import './FileIcon.scss';

const FILE_ICON_CHAIN = [lazyIconSet(async () => (await import('./icons/fileIcons.ts')).fileIcons)];

/** Empty drawings keep the place of a picture that is still to come. */
const PLACEHOLDERS = {
  outlined: drawing([32, 40], undefined),
  large: drawing(56, undefined),
  mini: drawing(16, undefined),
};

type FileIconProps = {
  /** The kind as stored with the file, so it may be one that this version does not know. */
  fileType?: string;
  /** Wins over `fileType` and `audioOnly`. */
  iconName?: FileIconName;
  /** Set on a surface that does not follow the theme. */
  iconTheme?: FileIconTheme;
  iconStyle?: FileIconStyle;
  audioOnly?: boolean;
  disabled?: boolean;
};

/** The picture of a kind of file, as wide as its box. Draws nothing for a kind that has no picture in that style. */
export function FileIcon({
  fileType,
  iconName,
  iconTheme,
  iconStyle = 'outlined',
  audioOnly,
  disabled,
}: FileIconProps) {
  const theme = useAppSelector((state) => iconTheme ?? (getThemeIsDarkMode(state) ? 'dark' : 'light'));
  const name = iconName ?? getFileIconName(audioOnly ? FileType.AUDIO : fileType);
  const found = useDrawing(FILE_ICON_CHAIN, getFileIconKey(name, iconStyle, theme));

  if (!found) return null;
  return (
    <div className={classNames('FileIcon', { disabled })}>
      <IconDrawing name={name} drawing={found === 'loading' ? PLACEHOLDERS[iconStyle] : found} />
    </div>
  );
}
