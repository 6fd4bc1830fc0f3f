import { BOARD_BACKGROUND_COLORS } from '#common/colors/colorConstants.ts';
import { getBackground } from '#common/elements/utils/elementPropertyUtils.ts';
import { isSketch } from '#common/elements/utils/elementTypeUtils.ts';
import { updateCurrentBoardBackground } from '../../canvas/background/boardBackgroundActions.ts';
import { ColorButton } from '../../components/colors/popup/ColorButton.tsx';
import { getCurrentBoard } from '../../currentBoard/currentBoardIdSelector.ts';
import {
  updateSelectedElementsBackgroundColor,
  updateSelectedElementsColor,
} from '../../element/actions/elementColorActions.ts';
import { getSelectedRenderedElements } from '../../element/selection/selectedElementsSelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import {
  COLORS_ARRAY,
  getFirstSelectedBackgroundColor,
  getIsColorActive,
  getSelectedElementType,
  SKETCH_BACKGROUND_COLORS_ARRAY,
} from '../toolbar/components/selectionTools/colorTools/colorToolUtils.ts';

/** Of a sketch, it colours the paper. */
export function SelectionColorRow() {
  const dispatch = useAppDispatch();
  const selection = useAppSelector(getSelectedRenderedElements);
  const areSketches = selection.every(isSketch);
  const background = getFirstSelectedBackgroundColor(selection) ?? null;

  const setColor = (color: string | null) =>
    dispatch(areSketches ? updateSelectedElementsBackgroundColor(color) : updateSelectedElementsColor({ color }));

  return (
    <div className="MenuColorRow colors">
      {(areSketches ? SKETCH_BACKGROUND_COLORS_ARRAY : COLORS_ARRAY).map((preset) => (
        <ColorButton
          key={preset.name ?? 'default'}
          color={preset}
          selectedType={getSelectedElementType(selection)}
          isActive={areSketches ? background === (preset.name ?? null) : getIsColorActive(selection, preset)}
          setColor={setColor}
        />
      ))}
    </div>
  );
}

export function BoardBackgroundColorRow() {
  const dispatch = useAppDispatch();
  const current = useAppSelector((state) => getBackground(getCurrentBoard(state))?.color);

  return (
    <div className="MenuColorRow CanvasColorContextMenuItem colors">
      {Object.values(BOARD_BACKGROUND_COLORS).map((preset) => (
        <ColorButton
          key={preset.name}
          className="color-list-item"
          color={preset}
          isActive={preset.name === current}
          setColor={(color) => dispatch(updateCurrentBoardBackground({ color }))}
        />
      ))}
    </div>
  );
}
