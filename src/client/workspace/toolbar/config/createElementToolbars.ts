import { partition } from 'es-toolkit';
import { ExperimentId } from '#common/experiments/experimentsConstants.ts';
import { isFeatureEnabledForUser } from '#common/users/utils/userPropertyUtils.ts';
import type { ToolbarToolDefinition, ToolbarUser } from '../toolbarTypes.ts';
import { CREATION_TOOLS } from './toolDefinitions/toolbarCreationToolConfig.ts';
import { META_TOOLS } from './toolDefinitions/toolbarMetaToolConfig.ts';

/** Tools whose ids begin with "ELEMENT" make elements; "More" stands between them and the rest. */
const [elementTools, otherTools] = partition<ToolbarToolDefinition>(Object.values(CREATION_TOOLS), ({ id }) =>
  id.startsWith('ELEMENT'),
);

const CREATE_ELEMENT_TOOLS_WITH_AI_ASSISTANT: ToolbarToolDefinition[] = [
  ...elementTools,
  META_TOOLS.META_MORE,
  META_TOOLS.META_DIVIDER,
  ...otherTools,
];

const CREATE_ELEMENT_TOOLS_DEFAULT = CREATE_ELEMENT_TOOLS_WITH_AI_ASSISTANT.filter(
  (tool) => tool !== CREATION_TOOLS.TOOL_AI_ASSISTANT,
);

type CreationToolId = keyof typeof CREATION_TOOLS;

/** Whether the phone's toolbar has the tool, in its order. Pictures and files have a button of their own there. */
const IS_ON_PHONES: Record<CreationToolId, boolean> = {
  ELEMENT_CARD: true,
  ELEMENT_LINK: true,
  ELEMENT_TASK_LIST: true,
  ELEMENT_BOARD: true,
  ELEMENT_COLUMN: true,
  ELEMENT_COMMENT_THREAD: true,
  ELEMENT_LINE: true,
  ELEMENT_COLOR_SWATCH: true,
  ELEMENT_DOCUMENT: true,
  ELEMENT_CARD_HEADING: true,
  ELEMENT_TABLE: true,
  ELEMENT_SKETCH: true,
  ELEMENT_LINK_AUDIO: false,
  ELEMENT_LINK_MAP: false,
  ELEMENT_LINK_VIDEO: false,
  TOOL_IMAGE: false,
  TOOL_UPLOAD_FILE: false,
  TOOL_ANNOTATE: false,
  TOOL_AI_ASSISTANT: false,
};

const CREATE_ELEMENT_TOOLS_MOBILE: ToolbarToolDefinition[] = (Object.keys(IS_ON_PHONES) as CreationToolId[])
  .filter((id) => IS_ON_PHONES[id])
  .map((id) => CREATION_TOOLS[id]);

/** What the toolbar offers while nothing is selected. */
export const CREATE_ELEMENT_TOOLBARS = {
  DEFAULT: CREATE_ELEMENT_TOOLS_DEFAULT,
  WITH_AI_ASSISTANT: CREATE_ELEMENT_TOOLS_WITH_AI_ASSISTANT,
  MOBILE: CREATE_ELEMENT_TOOLS_MOBILE,
};

export const getCreateElementToolbarTools = (user: ToolbarUser) =>
  isFeatureEnabledForUser(ExperimentId.aiAssistant, user)
    ? CREATE_ELEMENT_TOOLBARS.WITH_AI_ASSISTANT
    : CREATE_ELEMENT_TOOLBARS.DEFAULT;
