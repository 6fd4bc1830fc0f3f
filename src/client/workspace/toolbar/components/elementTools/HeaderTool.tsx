import { JsonAlignment, type JsonContent, JsonNodeType } from '#common/documentEditor/jsonContent.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { randomString } from '#common/uid/randomString.ts';
import type { ToolViewProps } from '../../toolbarTypes.ts';
import { ElementTool } from './ElementTool.tsx';

const BLOCK_KEY_LENGTH = 5;

function getHeaderDefaultContent() {
  const attrs = { key: randomString(BLOCK_KEY_LENGTH), textAlign: JsonAlignment.center, level: 1 } as const;
  const textContent: JsonContent = { type: JsonNodeType.doc, content: [{ type: JsonNodeType.heading, attrs }] };
  return { textContent, background: null, transparent: { enabled: true } };
}

/** A heading is a note without paper. */
export const HeaderTool = ({ item, currentBoardId }: ToolViewProps) => (
  <ElementTool
    toolName="header"
    name={item.name}
    elementType={ElementType.CARD_TYPE}
    currentBoardId={currentBoardId}
    getDefaultContent={getHeaderDefaultContent}
    selectOnCreate={item.toolSettings?.selectOnCreate}
    editOnCreate={item.toolSettings?.editOnCreate}
  />
);
