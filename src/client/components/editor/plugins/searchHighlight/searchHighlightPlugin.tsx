import type { ReactNode } from 'react';
import { getQueryRegex, QueryMatchMode } from '#common/utils/getQueryRegex.ts';
import type { EditorPlugin } from '../pluginTypes.ts';
import { findWithRegex } from '../utils/findWithRegex.ts';

const SearchHighlightSpan = ({ children }: { children?: ReactNode }) => (
  <span className="SearchHighlightSpan">{children}</span>
);

export const searchHighlightPlugin: EditorPlugin = {
  dynamicDecorators({ filterQuery }) {
    if (!filterQuery?.trim()) return null;
    const pattern = getQueryRegex(filterQuery, QueryMatchMode.PHRASE, 'gi');
    return [{ strategy: (block, callback) => findWithRegex(pattern, block, callback), component: SearchHighlightSpan }];
  },
};
