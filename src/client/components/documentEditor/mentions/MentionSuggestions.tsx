import type { Editor } from '@tiptap/core';
import { isEqual } from 'es-toolkit';
import { useEffect, useState } from 'react';
import { randomString } from '#common/uid/randomString.ts';
import type { MentionRecord } from '../../editor/plugins/mentions/mentionsSelector.ts';
import { MentionSuggestionList } from './MentionSuggestionList.tsx';
import { findSuggestionMatch, type SuggestionMatch } from './mentionQueries.ts';

const MENTION_KEY_DEFAULT_LENGTH = 5;

function getMatch({ state: { selection } }: Editor) {
  const { $head, empty } = selection;
  const isCode = $head.parent.type.spec.code || $head.marks().some(({ type }) => type.spec.code);
  return empty && !isCode ? findSuggestionMatch($head) : undefined;
}

/** Offers people while an "@" is being typed. Once dismissed, it stays away for that "@". */
export function MentionSuggestions({ editor }: { editor: Editor }) {
  const [match, setMatch] = useState<SuggestionMatch>();
  const [isDismissed, setIsDismissed] = useState(false);

  useEffect(() => {
    function follow() {
      const found = getMatch(editor);
      setMatch((known) => (isEqual(known, found) ? known : found));
      if (!found) setIsDismissed(false);
    }
    follow();
    editor.on('transaction', follow);
    return () => void editor.off('transaction', follow);
  }, [editor]);

  function pick({ id, name }: MentionRecord) {
    // The range is read anew: a fast key may have come since the last drawing.
    const range = getMatch(editor)?.range;
    if (range) editor.commands.createMention(range, name, id, randomString(MENTION_KEY_DEFAULT_LENGTH));
  }

  if (!match || isDismissed) return null;
  return (
    <MentionSuggestionList
      query={match.query}
      textNode={editor.view.dom}
      getAnchor={() => editor.view.coordsAtPos(Math.min(match.range.from, editor.state.doc.content.size))}
      onPick={pick}
      onDismiss={() => setIsDismissed(true)}
    />
  );
}
