import { Button } from '../../buttons/Button.tsx';
import { Icon } from '../../icons/Icon.tsx';
import { COLOR_POPUP_MODE, type ColorPopupMode } from './colorPopupConstants.ts';

type ColorPopupModeSwitcherProps = {
  colorPopupMode?: ColorPopupMode;
  setColorPopupMode: (mode: ColorPopupMode) => void;
};

export function ColorPopupModeSwitcher({ colorPopupMode, setColorPopupMode }: ColorPopupModeSwitcherProps) {
  const isBackground = colorPopupMode === COLOR_POPUP_MODE.BACKGROUND;

  return (
    <div className="ColorPopupModeSwitcher">
      <Button
        className="color-mode-button"
        aria-pressed={isBackground}
        onClick={() => setColorPopupMode(COLOR_POPUP_MODE.BACKGROUND)}
      >
        <Icon name="toolbar-color-mode-background" />
        Background
      </Button>
      <Button
        className="color-mode-button"
        aria-pressed={!isBackground}
        onClick={() => setColorPopupMode(COLOR_POPUP_MODE.COLOR)}
      >
        <Icon name="toolbar-color-mode-bar" />
        Top strip
      </Button>
    </div>
  );
}
