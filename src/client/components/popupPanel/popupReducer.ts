import { combineSlices } from '../../store/combineSlices.ts';
import { pushSuggestionPopupReducer } from '../../workspace/header/workspaceToolsHeader/notifications/pushPopup/pushSuggestionPopupReducer.ts';
import { imageSearchPopupReducer } from '../../workspace/toolbar/components/elementTools/imageTool/popup/imageSearchPopupReducer.ts';
import { iconsPopupReducer } from '../../workspace/toolbar/components/selectionTools/iconTools/popup/iconsPopupReducer.ts';
import { popupActiveReducer } from './popupActiveReducer.ts';

const popupReducers = {
  active: popupActiveReducer,
  icons: iconsPopupReducer,
  imageSearch: imageSearchPopupReducer,
  pushSuggestion: pushSuggestionPopupReducer,
};

export type PopupStateKey = keyof typeof popupReducers;

export const popupReducer = combineSlices(popupReducers);
