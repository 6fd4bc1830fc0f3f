import { memo } from 'react';
import { classNames } from '#client/utils/classNames.ts';
import { getEditorJsonWordCount } from '#common/documentEditor/richContentQueries.ts';
import { pluralise } from '#common/utils/stringUtil.ts';

type WordCountProps = { textContent: unknown; className?: string };

export const WordCount = memo(function WordCount({ textContent, className }: WordCountProps) {
  const count = getEditorJsonWordCount(textContent);
  return <span className={classNames('WordCount', className)}>{`${count} ${pluralise('word', count)}`}</span>;
});
