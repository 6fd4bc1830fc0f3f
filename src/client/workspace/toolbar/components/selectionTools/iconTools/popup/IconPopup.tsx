import type { List } from 'immutable';
import { popupSelector } from '#client/components/popupPanel/popupOpenSelector.ts';
import { PopupModeMenu } from '#client/components/popupPanel/types/PopupModeMenu.tsx';
import { PopupModeContent } from '#client/components/popupPanel/types/popupLayouts.tsx';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { IconPopupMode, IMAGES_CATEGORY } from '../iconToolConstants.ts';
import { IconList } from './IconList.tsx';
import { IconTabContentImagePicker } from './IconTabContentImagePicker.tsx';
import { getIconList, getIconModes, getIconQuery, toIconQuery } from './iconListUtils.ts';
import { setIconPopupMode } from './iconsPopupActions.ts';
import { useIconSearch } from './useIconSearch.ts';
import './IconPopup.scss';

const getIconsPopupState = popupSelector('icons');

export function IconPopup({ selectedElements }: { selectedElements: List<ImQVElement> }) {
  const dispatch = useAppDispatch();
  const state = useAppSelector(getIconsPopupState);
  const element = selectedElements.first();
  const id = getElementId(element);
  const popupMode = state.get('mode') ?? IconPopupMode.DEFAULT;
  const popupQuery = getIconQuery(popupMode, element);
  useIconSearch(popupQuery);

  const setMode = ({ mode }: { mode: string }) => dispatch(setIconPopupMode({ mode, id }));

  return (
    <div className="icon-popup-content">
      <PopupModeMenu
        modeList={[...getIconModes(state, element), IMAGES_CATEGORY]}
        popupMode={popupMode}
        setMode={setMode}
        searchPlaceholder="Search icons..."
        submitSearch={(text) => setMode({ mode: toIconQuery(text) || IconPopupMode.DEFAULT })}
        showSearch
        clearSearchOnSubmit
      />
      <PopupModeContent scrollable>
        {id && popupMode === IconPopupMode.IMAGES ? (
          <IconTabContentImagePicker elementId={id} />
        ) : (
          <IconList
            iconList={getIconList(state, popupMode, element)}
            popupQuery={popupQuery}
            selectedElements={selectedElements}
            setModeDefault={() => setMode({ mode: IconPopupMode.DEFAULT })}
          />
        )}
      </PopupModeContent>
    </div>
  );
}
