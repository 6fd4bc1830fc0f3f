import { PopupId } from '#client/components/popupPanel/popupConstants.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { updateCurrentUser } from '#client/user/currentUserActions.ts';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import type { ColorDisplayOption } from '#common/colors/colorConstants.ts';
import { Tool } from '../../Tool.tsx';
import { ToolbarPopupTool } from '../../ToolbarPopupTool.tsx';
import { ToolbarPopup } from '../../toolbarPopup/ToolbarPopup.tsx';
import { COLOR_DISPLAYS, getColorDisplay, updateElementsColorDisplay } from './colorDisplayActions.ts';
import './ColorDisplayTool.scss';

const Label = ({ option }: { option: ColorDisplayOption }) => <span className="color-display-label">{option}</span>;

const getOptionClass = (option: ColorDisplayOption) => `color-display-tool-option-${option.toLowerCase()}`;

/** Chooses the notation in which swatches show their value, for the selected ones and for those to come. */
export function ColorDisplayTool({ item, selectedElements }: ToolViewProps) {
  const dispatch = useAppDispatch();
  const current = getColorDisplay(selectedElements.first());
  const popupId = PopupId.COLOR_DISPLAY;

  function choose(colorDisplay: ColorDisplayOption) {
    dispatch(updateElementsColorDisplay({ elements: selectedElements, colorDisplay }));
    dispatch(updateCurrentUser({ changes: { settings: { preferredColorDisplay: colorDisplay } } }));
  }

  return (
    <ToolbarPopupTool
      id={item.uid}
      toolName="display"
      className="ColorDisplayTool"
      toolClassName={`color-display-toolbar-option color-display-contents ${getOptionClass(current)}`}
      popupId={popupId}
      name={item.name}
      icon={<Label option={current} />}
    >
      <ToolbarPopup
        popupId={popupId}
        buttonSelector={`#${item.uid} .icon`}
        className="color-display-popup"
        contentClassName="color-display-popup-content color-display-content"
      >
        {COLOR_DISPLAYS.map((option) => (
          <Tool
            key={option}
            className={getOptionClass(option)}
            isActive={option === current}
            onClick={() => choose(option)}
          >
            <Label option={option} />
          </Tool>
        ))}
      </ToolbarPopup>
    </ToolbarPopupTool>
  );
}
