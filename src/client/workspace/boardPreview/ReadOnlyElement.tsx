import { useMemo } from 'react';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { toElementRecord, toPlainElement } from '#common/elements/elementRecord.ts';
import { getElementId, getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { isImage } from '#common/elements/utils/elementTypeUtils.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { Element } from '../../element/Element.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { globalGridSizeSelector } from '../../utils/grid/gridSizeSelector.ts';

type ReadOnlyElementProps = { element: ImQVElement; boardId: string; isMeasured?: boolean; isHighQuality?: boolean };

/** An image's view picks the copy that suits its width on the canvas. Here it has only the largest to pick. */
export function withLargestImage(element: ImQVElement) {
  const image = getImage(element);
  const largest = image?.huge ?? image?.large;
  if (!isImage(element) || !largest) return element;

  const plain = toPlainElement(element);
  const sizes = { small: largest, regular: largest, large: largest };
  return toElementRecord({ ...plain, content: { ...plain.content, image: { ...image, ...sizes } } });
}

export function ReadOnlyElement({ element, boardId, isMeasured, isHighQuality }: ReadOnlyElementProps) {
  const gridSize = useAppSelector(globalGridSizeSelector);
  const shown = useMemo(() => (isHighQuality ? withLargestImage(element) : element), [element, isHighQuality]);

  return (
    <Element
      element={shown}
      elementId={getElementId(element) ?? ''}
      currentBoardId={boardId}
      gridSize={gridSize}
      permissions={PERMISSION_VALUES.READ_ONLY}
      isPresentational
      isPreview={isMeasured}
    />
  );
}
