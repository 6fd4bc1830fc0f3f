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

const CREATE_ELEMENT_TOOLS_MOBILE: ToolbarToolDefinition[] = [
  CREATION_TOOLS.ELEMENT_CARD,
  CREATION_TOOLS.ELEMENT_LINK,
  CREATION_TOOLS.ELEMENT_TASK_LIST,
  CREATION_TOOLS.ELEMENT_BOARD,
  CREATION_TOOLS.ELEMENT_COLUMN,
  CREATION_TOOLS.ELEMENT_COMMENT_THREAD,
  CREATION_TOOLS.ELEMENT_LINE,
  CREATION_TOOLS.ELEMENT_COLOR_SWATCH,
  CREATION_TOOLS.ELEMENT_DOCUMENT,
  CREATION_TOOLS.ELEMENT_CARD_HEADING,
  CREATION_TOOLS.ELEMENT_TABLE,
  CREATION_TOOLS.ELEMENT_SKETCH,
];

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
