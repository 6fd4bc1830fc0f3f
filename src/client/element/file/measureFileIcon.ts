import { DEFAULT_ICON_VIEW_HEIGHT, DEFAULT_ICON_VIEW_WIDTH } from '#common/elements/elementConstants.ts';
import '../../components/displayMode/displayMode.scss';

/** The height of a name under an icon, in pixels, in the type and the width that it has there. */
function measureName(name: string) {
  const [icon, details] = [document.createElement('div'), document.createElement('div')];
  icon.className = 'IconView';
  icon.style.cssText = `position: fixed; visibility: hidden; width: ${DEFAULT_ICON_VIEW_WIDTH}rem`;
  details.className = 'details-container';
  details.textContent = name;
  icon.append(details);
  document.body.append(icon);
  const { offsetHeight } = details;
  icon.remove();
  return offsetHeight;
}

/** What the icon of a file covers, in grid units. It grows with the lines of its name. */
export const measureFileIcon = (name: string, gridSize: number) => ({
  width: DEFAULT_ICON_VIEW_WIDTH,
  height: DEFAULT_ICON_VIEW_HEIGHT + (measureName(name) - measureName('a')) / gridSize,
});
