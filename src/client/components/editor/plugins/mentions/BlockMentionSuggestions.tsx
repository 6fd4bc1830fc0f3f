import type { EditorState } from 'draft-js';
import { useLayoutEffect, useState } from 'react';
import { MentionSuggestionList } from '#client/components/documentEditor/mentions/MentionSuggestionList.tsx';
import { getBlockDiv } from '../../domUtils/getBlockDiv.ts';
import type { PluginFunctions } from '../pluginTypes.ts';
import { addMention, findMentionSearch, type MentionSearch } from './mentionEdits.ts';

function getCharacterRect(blockDiv: HTMLElement, offset: number) {
  const texts = document.createTreeWalker(blockDiv, NodeFilter.SHOW_TEXT);
  let rest = offset;
  while (texts.nextNode()) {
    const { length } = texts.currentNode as Text;
    if (rest < length) {
      const range = new Range();
      range.setStart(texts.currentNode, rest);
      range.setEnd(texts.currentNode, rest + 1);
      return range.getBoundingClientRect();
    }
    rest -= length;
  }
  return blockDiv.getBoundingClientRect();
}

function SearchSuggestions({ blockKey, start, query, editor }: MentionSearch & { editor: PluginFunctions }) {
  const [blockDiv, setBlockDiv] = useState<HTMLElement | null>(null);
  const [isDismissed, setIsDismissed] = useState(false);
  // The block is looked up after the drawing: before that its "@" is not on the page.
  useLayoutEffect(() => setBlockDiv(getBlockDiv(blockKey)), [blockKey]);

  const textNode = blockDiv?.closest<HTMLElement>('[contenteditable="true"]');
  if (!blockDiv || !textNode || isDismissed) return null;
  return (
    <MentionSuggestionList
      query={query}
      textNode={textNode}
      getAnchor={() => getCharacterRect(blockDiv, start)}
      onPick={(mention) => editor.setEditorState(addMention(editor.getEditorState(), mention))}
      onDismiss={() => setIsDismissed(true)}
    />
  );
}

/** Offers people while an "@" is being typed. Once dismissed, it stays away for that "@". */
export function BlockMentionSuggestions({
  editorState,
  editor,
}: {
  editorState: EditorState;
  editor: PluginFunctions;
}) {
  const search = findMentionSearch(editorState);
  return search && <SearchSuggestions key={`${search.blockKey}-${search.start}`} {...search} editor={editor} />;
}
