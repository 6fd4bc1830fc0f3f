import { displayCommentAsCollapsed } from '#common/comments/commentDisplayUtils.ts';
import { registerCommentThread } from '#common/comments/index.ts';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { TOOL_SETS, TOOLBAR_TOOLS } from '../../workspace/toolbar/config/toolbarToolConfig.ts';
import { LoadableCommentThreadContainer, LoadableCommentThreadPresentational } from './loadableCommentViews.ts';
import { preCommitComment } from './store/localCommentActions.ts';

/** These heights are in grid units; that of an open thread is for a single short comment. */
const PIN_HEIGHT = 3.5;
const THREAD_HEIGHT = 12;

const keepAsDraft =
  (id: string, typed: string): AppThunk =>
  (dispatch) =>
    void dispatch(preCommitComment({ _id: id, text: convertSimpleStringToTiptapContent(typed.trimEnd()) }));

export const registerCommentThreadViews = () =>
  registerCommentThread({
    containerComponent: LoadableCommentThreadContainer,
    presentationalComponent: LoadableCommentThreadPresentational,
    mainEditorKey: ElementType.COMMENT_THREAD_TYPE,
    creationTool: 'ELEMENT_COMMENT_THREAD',
    estimateHeight: (thread) => (displayCommentAsCollapsed(thread) ? PIN_HEIGHT : THREAD_HEIGHT),
    earlyTyping: { [ElementType.COMMENT_THREAD_TYPE]: { loadSave: async () => keepAsDraft } },
    tools: {
      selected: [TOOLBAR_TOOLS.COLOR, TOOLBAR_TOOLS.COLLAPSE, ...TOOL_SETS.MULTI_SELECT_ARRANGEMENT],
      editing: TOOL_SETS.TEXT_EDITING_INLINE,
    },
  });
