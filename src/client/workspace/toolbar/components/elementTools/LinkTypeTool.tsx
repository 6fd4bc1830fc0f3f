import { ElementType } from '#common/elements/elementTypes.ts';
import type { ToolViewProps } from '../../toolbarTypes.ts';
import { ElementTool } from './ElementTool.tsx';

/** Makes an ordinary link, which shows the sign of its kind until it has an address. */
export const createLinkTypeTool = (linkType: string) =>
  function LinkTypeTool({ item, currentBoardId }: ToolViewProps) {
    return (
      <ElementTool
        toolName={linkType}
        name={item.name}
        elementType={ElementType.LINK_TYPE}
        currentBoardId={currentBoardId}
        getDefaultContent={() => ({ linkType })}
        selectOnCreate
        editOnCreate
      />
    );
  };
