import type { List } from 'immutable';
import { useRef } from 'react';
import { CustomColorInput, type CustomColorInputHandle } from '#client/components/colors/CustomColorInput.tsx';
import type { SetColor } from '#client/components/colors/popup/ColorButton.tsx';
import { ColorPopupContent } from '#client/components/colors/popup/ColorPopupContent.tsx';
import { COLORS_PER_ROW } from '#client/components/colors/popup/colorPopupConstants.ts';
import { closePopup, openPopup } from '#client/components/popupPanel/popupActions.ts';
import { popupOpenSelector } from '#client/components/popupPanel/popupOpenSelector.ts';
import { selectIsMobileAppMode } from '#client/platform/platformSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { ToolbarPopup } from '#client/workspace/toolbar/components/toolbarPopup/ToolbarPopup.tsx';
import type { ColorPreset } from '#common/colors/colorConstants.ts';
import { getColorDefaultHexValue } from '#common/colors/elementColorFormatUtil.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { useColorToolState } from './hooks/useColorToolState.ts';

type DesktopColorPopupProps = {
  popupId: string;
  buttonSelector: string;
  selectedElements: List<ImQVElement>;
  // Given by a tool that colours something other than the elements themselves.
  selectedColor?: string | null;
  customDefaultColors?: readonly ColorPreset[];
  customColorHandler?: SetColor;
  customTempColorHandler?: (color: string) => void;
  onPreviewEnd?: () => void;
};

export function DesktopColorPopup(props: DesktopColorPopupProps) {
  const { popupId, buttonSelector, selectedElements } = props;
  const dispatch = useAppDispatch();
  const inputRef = useRef<CustomColorInputHandle>(null);
  const isOpen = useAppSelector(popupOpenSelector(popupId));
  const state = useColorToolState(selectedElements, isOpen);
  const isMobile = useAppSelector(selectIsMobileAppMode);
  const setColor = props.customColorHandler ?? state.setColor;

  return (
    <div className={classNames('DesktopColorPopup', { 'is-open': isOpen })}>
      {/* The chooser stands outside the panel, which gives way to it. */}
      <CustomColorInput
        ref={inputRef}
        anchorSelector={buttonSelector}
        initialColor={getColorDefaultHexValue(props.selectedColor) ?? state.popupColorHex}
        setColor={setColor}
        setTempColor={props.customTempColorHandler ?? state.setTempColor}
        onPreviewEnd={props.onPreviewEnd}
        // The sheet had to make way; it comes back with the new colour.
        onBlur={isMobile ? () => dispatch(openPopup(popupId)) : undefined}
      />
      <ToolbarPopup popupId={popupId} buttonSelector={buttonSelector} className="color-popup">
        <ColorPopupContent
          {...state}
          selectedElements={selectedElements}
          selectedColor={props.customColorHandler ? props.selectedColor : state.selectedColor}
          defaultColors={props.customDefaultColors ?? state.defaultColors}
          maxSuggestedColors={isMobile ? COLORS_PER_ROW : undefined}
          setColor={setColor}
          openCustomColorPicker={() => inputRef.current?.open()}
          closePopup={() => dispatch(closePopup(popupId, false))}
        />
      </ToolbarPopup>
    </div>
  );
}
