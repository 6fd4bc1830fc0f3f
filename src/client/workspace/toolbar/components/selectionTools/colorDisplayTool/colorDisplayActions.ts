import { updateMultipleElements } from '#client/element/actions/elementUpdateActions.ts';
import type { AppThunk, RootState } from '#client/store/storeTypes.ts';
import { makeGetCurrentUserSetting } from '#client/user/currentUserSelector.ts';
import { toSwatchColorContent } from '#common/colorSwatches/colorSwatchContent.ts';
import { COLOR_DISPLAY_OPTIONS, type ColorDisplayOption } from '#common/colors/colorConstants.ts';
import { getColorSpace } from '#common/colors/colorConversionUtil.ts';
import type { ElementChanges } from '#common/elements/elementActionTypes.ts';
import { ElementUpdateType } from '#common/elements/elementConstants.ts';
import type { ImQVElement, MaybeElement } from '#common/elements/elementModel.ts';
import { getColor, getContentField, getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isColorSwatch } from '#common/elements/utils/elementTypeUtils.ts';

const { HEX, OFF } = COLOR_DISPLAY_OPTIONS;
export const COLOR_DISPLAYS = Object.values(COLOR_DISPLAY_OPTIONS);

const getDisplaySetting = makeGetCurrentUserSetting('preferredColorDisplay');

export const getPreferredColorDisplay = (state: RootState) =>
  COLOR_DISPLAYS.find((option) => option === getDisplaySetting(state)) ?? HEX;

export const getColorDisplay = (swatch: MaybeElement): ColorDisplayOption =>
  getContentField(swatch, 'showColorValue') ? (getColorSpace(getColor(swatch)) ?? HEX) : OFF;

const getDisplayChanges = (swatch: ImQVElement, colorDisplay: ColorDisplayOption): ElementChanges =>
  colorDisplay === OFF
    ? { showColorValue: false }
    : { showColorValue: true, ...toSwatchColorContent(getColor(swatch), colorDisplay) };

export const updateElementsColorDisplay =
  ({ elements, colorDisplay }: { elements: Iterable<ImQVElement>; colorDisplay: ColorDisplayOption }): AppThunk =>
  (dispatch) => {
    const updates = [...elements].filter(isColorSwatch).flatMap((swatch) => {
      const id = getElementId(swatch);
      const expected = { changes: { color: getColor(swatch) } };
      return id ? [{ id, changes: getDisplayChanges(swatch, colorDisplay), expected }] : [];
    });
    if (updates.length > 0) dispatch(updateMultipleElements({ updates, updateType: ElementUpdateType.COLOR_SPACE }));
  };
