/*
 * Shows or hides the title of the selected elements with one button. The first element decides
 * both the button's state and the direction of the toggle, and the change then goes to the whole
 * selection.
 */
import { Icon } from '#client/components/icons/Icon.tsx';
import { editElement, updateSelectedElements } from '#client/element/actions/elementEditActions.ts';
import { getSelectedElements } from '#client/element/selection/selectedElementsSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import { getElementId, getShowTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isTable } from '#common/elements/utils/elementTypeUtils.ts';
import { TABLE_EDITOR_KEYS } from '#common/table/tableConstants.ts';
import { ToolbarTool } from '../../ToolbarTool.tsx';

const toggleTitle = (): AppThunk => (dispatch, getState) => {
  const elements = getSelectedElements(getState());
  const id = getElementId(elements.first());
  // With a mixed selection whose first title is shown, all titles become hidden.
  const showTitle = !getShowTitle(elements.first());
  dispatch(updateSelectedElements({ changes: { showTitle } }));
  const editorKey = isTable(elements.first()) ? TABLE_EDITOR_KEYS.TITLE : undefined;
  // Editing starts only after the title has been switched on, and only for a single element. A
  // table needs the editor key to open its title.
  if (id && showTitle && elements.size === 1) dispatch(editElement({ id, editorKey }));
};

export function TitleTool({ item }: ToolViewProps) {
  const dispatch = useAppDispatch();
  const isActive = useAppSelector((state) => Boolean(getShowTitle(getSelectedElements(state).first())));

  return (
    <ToolbarTool className="TitleTool" name={item.name} isActive={isActive} onClick={() => dispatch(toggleTitle())}>
      <Icon name="toolbar-title" />
    </ToolbarTool>
  );
}
