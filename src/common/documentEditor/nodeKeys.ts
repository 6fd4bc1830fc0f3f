/*
 * Decides which nodes carry a key and fills in the missing ones through a whole tree.
 */
import { randomString } from '../uid/randomString.ts';
import { type JsonNode, JsonNodeType } from './jsonContent.ts';

const KEY_LENGTH = 5;
const KEYLESS_TYPES: string[] = [JsonNodeType.doc, JsonNodeType.text, JsonNodeType.hardBreak, JsonNodeType.mention];

export const UNIQUE_ID_TYPES: string[] = Object.values(JsonNodeType).filter((type) => !KEYLESS_TYPES.includes(type));

export const createNodeKey = () => randomString(KEY_LENGTH);

/** Gives a key to every block that lacks one. */
export function withNodeKeys(node: JsonNode): JsonNode {
  // An empty key counts as missing. Present keys stay, even if two are equal, and the given node
  // is not changed.
  const needsKey = UNIQUE_ID_TYPES.includes(node.type) && !node.attrs?.key;
  return {
    ...node,
    ...(needsKey && { attrs: { ...node.attrs, key: createNodeKey() } }),
    ...(node.content && { content: node.content.map(withNodeKeys) }),
  };
}
