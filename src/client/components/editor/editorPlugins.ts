// The order is part of each editor's behaviour: the first plugin that handles an input keeps it from the others.
import { activityPingPlugin } from './plugins/activityPing/activityPingPlugin.ts';
import { checklistPlugin } from './plugins/checklist/checklistPlugin.ts';
import { clippingPlugin } from './plugins/clipping/clippingPlugin.tsx';
import { codeEditorPlugin } from './plugins/codeEditor/codeEditorPlugin.ts';
import { deleteOnEmptyPlugin } from './plugins/deleteOnEmpty/deleteOnEmptyPlugin.ts';
import { titleShortcutsPlugin } from './plugins/editableTitleShortcuts/titleShortcutsPlugin.ts';
import { editingHelperPlugin } from './plugins/editingHelper/editingHelperPlugin.ts';
import { linkPlugin } from './plugins/link/linkPlugin.ts';
import { createMarkdownPlugin } from './plugins/markdownSupport/markdownPlugin.ts';
import { mentionPlugin } from './plugins/mentions/mentionPlugin.ts';
import type { EditorPlugin } from './plugins/pluginTypes.ts';
import { quorvineShortcutsPlugin } from './plugins/quorvineShortcuts/quorvineShortcutsPlugin.ts';
import { searchHighlightPlugin } from './plugins/searchHighlight/searchHighlightPlugin.tsx';
import { createStyleShortcutsPlugin } from './plugins/styleShortcuts/styleShortcutsPlugin.ts';
import { submitOnEnterPlugin } from './plugins/submitOnEnter/submitOnEnterPlugin.ts';
import { tabReplacementPlugin } from './plugins/tabReplacement/tabReplacementPlugin.ts';
import { textColorPlugin } from './plugins/textColor/textColorPlugin.ts';
import { undoRedoHelperPlugin } from './plugins/undoRedoHelper/undoRedoHelperPlugin.ts';
import { universalElementPlugin } from './plugins/universalElement/universalElementPlugin.ts';
import { richBlocksPlugin } from './richText/richBlocksPlugin.tsx';

/**
 * The run of plugins that every editor with formatting takes over as a whole, so its inner order
 * is the same for all. The flag reaches only the Markdown and style shortcut plugins, and each
 * call makes new ones of these two. In the rich text list the run stands after codeEditorPlugin,
 * so a Return or bracket that is handled there as code does not come to Markdown.
 */
const getFormattingPlugins = (options: { enableBlockStyles: boolean }) => [
  textColorPlugin,
  mentionPlugin,
  createMarkdownPlugin(options),
  createStyleShortcutsPlugin(options),
];

/**
 * Made once when the module loads and spread into the lists for captions, comments and to-dos,
 * which therefore hold the very same plugin objects. A plugin in this run must not keep the state
 * of a single editor in its closure.
 */
const INLINE_FORMATTING_PLUGINS = getFormattingPlugins({ enableBlockStyles: false });

/** The plugins of notes and documents. */
export const RICH_TEXT_PLUGINS: EditorPlugin[] = [
  richBlocksPlugin,
  codeEditorPlugin,
  clippingPlugin,
  searchHighlightPlugin,
  universalElementPlugin,
  linkPlugin,
  ...getFormattingPlugins({ enableBlockStyles: true }),
  checklistPlugin,
  deleteOnEmptyPlugin,
  undoRedoHelperPlugin,
  quorvineShortcutsPlugin,
  editingHelperPlugin,
  tabReplacementPlugin,
];

/** The plugins of captions. */
export const SIMPLE_TEXT_PLUGINS: EditorPlugin[] = [
  searchHighlightPlugin,
  linkPlugin,
  ...INLINE_FORMATTING_PLUGINS,
  quorvineShortcutsPlugin,
  deleteOnEmptyPlugin,
  editingHelperPlugin,
  tabReplacementPlugin,
];

/**
 * submitOnEnterPlugin has to stay ahead of editingHelperPlugin. The latter turns a Return without
 * the command modifier into a line feed, a new block or a plain block, and would leave nothing to
 * submit on.
 */
export const COMMENT_PLUGINS: EditorPlugin[] = [
  activityPingPlugin,
  searchHighlightPlugin,
  submitOnEnterPlugin,
  linkPlugin,
  ...INLINE_FORMATTING_PLUGINS,
  deleteOnEmptyPlugin,
  editingHelperPlugin,
];

/**
 * Without the formatting plugins and editingHelperPlugin a title has no styles to toggle and no
 * Return that splits a block: titleShortcutsPlugin handles each Return that gets to it.
 */
export const TITLE_PLUGINS: EditorPlugin[] = [
  searchHighlightPlugin,
  quorvineShortcutsPlugin,
  titleShortcutsPlugin,
  deleteOnEmptyPlugin,
  undoRedoHelperPlugin,
];

/** The plugins of a to-do. The given shortcuts are those of that one, and see to an empty text too. */
export const getTaskPlugins = (taskShortcutsPlugin: EditorPlugin): EditorPlugin[] => [
  searchHighlightPlugin,
  linkPlugin,
  taskShortcutsPlugin,
  ...INLINE_FORMATTING_PLUGINS,
  undoRedoHelperPlugin,
  editingHelperPlugin,
];
