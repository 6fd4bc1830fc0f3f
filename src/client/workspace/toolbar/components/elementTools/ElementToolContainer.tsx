import type { ToolViewProps } from '../../toolbarTypes.ts';
import { ElementTool } from './ElementTool.tsx';

/** The tool of every type whose new elements need no content of their own. */
export function ElementToolContainer({ item, currentBoardId }: ToolViewProps) {
  const { elementType, selectOnCreate, editOnCreate, focusInputEditorType } = item.toolSettings ?? {};
  if (!elementType) return null;

  return (
    <ElementTool
      toolName={elementType}
      name={item.name}
      {...{ elementType, currentBoardId, selectOnCreate, editOnCreate, focusInputEditorType }}
    />
  );
}
