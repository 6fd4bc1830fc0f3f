import { type Ref, useImperativeHandle, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { classNames } from '#client/utils/classNames.ts';
import { getKerningClass } from '#client/utils/longWords.ts';
import type { JsonContent } from '#common/documentEditor/jsonContent.ts';
import { TEXT_ROOT_CLASS } from '../textMarkup.ts';
import { renderTextHtml, type TextHtmlOptions } from './renderTextHtml.ts';
import { replaceChangedLines } from './replaceChangedLines.ts';

type StaticTextProps = TextHtmlOptions & { content: JsonContent; ref?: Ref<HTMLDivElement | null> };

/** One string of markup: however rich the text, React keeps a single node for it. */
export function StaticText({ content, placeholder, query, ref }: StaticTextProps) {
  const { markup, kerning } = useMemo(() => {
    const markup = renderTextHtml(content, { placeholder, query });
    return { markup, kerning: getKerningClass(markup) };
  }, [content, placeholder, query]);
  const [firstHtml] = useState({ __html: markup });
  const shownMarkup = useRef(markup);
  const rootRef = useRef<HTMLDivElement>(null);
  useImperativeHandle<HTMLDivElement | null, HTMLDivElement | null>(ref, () => rootRef.current, []);

  useLayoutEffect(() => {
    if (rootRef.current && markup !== shownMarkup.current) replaceChangedLines(rootRef.current, markup);
    shownMarkup.current = markup;
  }, [markup]);

  // Safe: the tags come from a fixed table, and all stored values are escaped.
  return <div className={classNames(TEXT_ROOT_CLASS, kerning)} ref={rootRef} dangerouslySetInnerHTML={firstHtml} />;
}
