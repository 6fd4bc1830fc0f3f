import { getDrawing } from '#common/drawings/drawingModel.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isAnnotation, isSketch } from '#common/elements/utils/elementTypeUtils.ts';
import type { ContextMenuRows } from '../../components/contextMenu/contextMenuTypes.ts';
import { loadOnceServed } from '../../routing/loadOnceServed.ts';
import type { MenuContext } from '../../workspace/contextMenu/menuContext.ts';
import { isEditableSelector } from '../../workspace/workspaceSelector.ts';

export function getDrawingMenuEntries(
  { state, run }: Pick<MenuContext, 'state' | 'run'>,
  element: MaybeElement,
): ContextMenuRows {
  const elementId = getElementId(element);
  if (!elementId || !getDrawing(element)) return [];

  return [
    isAnnotation(element) &&
      isEditableSelector(state) && {
        label: 'Convert to sketch',
        icon: 'context-menu-convert',
        onSelect: async () =>
          run(
            (await loadOnceServed(() => import('./annotation/annotationEditActions.ts'))).convertToSketch({
              elementId,
            }),
          ),
      },
    (isAnnotation(element) || isSketch(element)) && {
      label: 'Download as SVG',
      icon: 'context-menu-download',
      onSelect: async () => (await loadOnceServed(() => import('./drawingUtils.ts'))).downloadAsSvg(element),
    },
  ];
}
