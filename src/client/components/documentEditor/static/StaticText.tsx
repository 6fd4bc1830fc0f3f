import { type Ref, useMemo } from 'react';
import { classNames } from '#client/utils/classNames.ts';
import { getKerningClass } from '#client/utils/longWords.ts';
import type { JsonContent } from '#common/documentEditor/jsonContent.ts';
import { TEXT_ROOT_CLASS } from '../textMarkup.ts';
import { renderTextHtml, type TextHtmlOptions } from './renderTextHtml.ts';

type StaticTextProps = TextHtmlOptions & { content: JsonContent; ref?: Ref<HTMLDivElement> };

/** One string of markup: however rich the text, React keeps a single node for it. */
export function StaticText({ content, placeholder, query, ref }: StaticTextProps) {
  const { html, kerning } = useMemo(() => {
    const markup = renderTextHtml(content, { placeholder, query });
    return { html: { __html: markup }, kerning: getKerningClass(markup) };
  }, [content, placeholder, query]);
  // Safe: the tags come from a fixed table, and all stored values are escaped.
  return <div className={classNames(TEXT_ROOT_CLASS, kerning)} ref={ref} dangerouslySetInnerHTML={html} />;
}
