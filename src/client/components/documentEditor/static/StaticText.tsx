import { type Ref, useMemo } from 'react';
import type { JsonContent } from '#common/documentEditor/jsonContent.ts';
import { TEXT_ROOT_CLASS } from '../textMarkup.ts';
import { renderTextHtml, type TextHtmlOptions } from './renderTextHtml.ts';

type StaticTextProps = TextHtmlOptions & { content: JsonContent; ref?: Ref<HTMLDivElement> };

/** One string of markup: however rich the text, React keeps a single node for it. */
export function StaticText({ content, placeholder, query, ref }: StaticTextProps) {
  const html = useMemo(
    () => ({ __html: renderTextHtml(content, { placeholder, query }) }),
    [content, placeholder, query],
  );
  // Safe: the tags come from a fixed table, and all stored values are escaped.
  return <div className={TEXT_ROOT_CLASS} ref={ref} dangerouslySetInnerHTML={html} />;
}
