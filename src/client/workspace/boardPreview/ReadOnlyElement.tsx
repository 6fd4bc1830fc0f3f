import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { Element } from '../../element/Element.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { globalGridSizeSelector } from '../../utils/grid/gridSizeSelector.ts';

type ReadOnlyElementProps = { element: ImQVElement; boardId: string; isMeasured?: boolean };

export function ReadOnlyElement({ element, boardId, isMeasured }: ReadOnlyElementProps) {
  const gridSize = useAppSelector(globalGridSizeSelector);

  return (
    <Element
      element={element}
      elementId={getElementId(element) ?? ''}
      currentBoardId={boardId}
      gridSize={gridSize}
      permissions={PERMISSION_VALUES.READ_ONLY}
      isPresentational
      isPreview={isMeasured}
    />
  );
}
