import { memo } from 'react';
import { getEditorJsonWordCount } from '#common/documentEditor/richContentQueries.ts';
import { pluralise } from '#common/utils/stringUtil.ts';

export const WordCount = memo(function WordCount({ textContent }: { textContent: unknown }) {
  const count = getEditorJsonWordCount(textContent);
  return <span className="WordCount">{`${count} ${pluralise('word', count)}`}</span>;
});
