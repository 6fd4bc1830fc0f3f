import type { ServedComment } from '../api/elementsApi.ts';
import { COMMENTS_LOAD } from './commentConstants.ts';

export const commentsLoad = ({ comments }: { comments: Record<string, ServedComment> }) =>
  ({ type: COMMENTS_LOAD, comments }) as const;
