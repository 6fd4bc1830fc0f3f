import type { Editor } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { Decoration, DecorationSet } from '@tiptap/pm/view';
import { useLayoutEffect } from 'react';
import { findMatchingTextRanges } from '#common/documentEditor/documentUtils.ts';
import { matchFolded } from '#common/utils/foldText.ts';
import { getQueryRegex, QueryMatchMode } from '#common/utils/getQueryRegex.ts';
import { getSearchMarkAttributes } from '../textMarkup.ts';

const markMatches = (doc: Node, pattern: RegExp) =>
  DecorationSet.create(
    doc,
    findMatchingTextRanges(doc, (text) => matchFolded(text, pattern)).map(({ from, to }) =>
      Decoration.inline(from, to, getSearchMarkAttributes(from, to)),
    ),
  );

/** Marks the hits of a search as the static text does. The marks follow the typing. */
export function useSearchHighlights(editor: Editor | undefined, query: string | undefined) {
  useLayoutEffect(() => {
    if (!editor || editor.isDestroyed || !query?.trim()) return;
    const pattern = getQueryRegex(query, QueryMatchMode.PHRASE, 'gi');
    editor.view.setProps({ decorations: ({ doc }) => markMatches(doc, pattern) });
    return () => {
      if (!editor.isDestroyed) editor.view.setProps({ decorations: undefined });
    };
  }, [editor, query]);
}
