import { getColorSwatchContent } from '#client/element/colorSwatch/colorSwatchNaming.ts';
import { type IdeaObject, IdeaType, parseStructuredTextIdeas } from '#common/ai/aiIdeaConversionUtils.ts';
import type { AIConversationMessage, AiDebugInfo } from '#common/api/aiApi.ts';
import { COLOR_DISPLAY_OPTIONS } from '#common/colors/colorConstants.ts';
import { isHexColor } from '#common/colors/colorConversionUtil.ts';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import type { ElementContent } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { randomString } from '#common/uid/randomString.ts';

export const AiResultType = {
  PROMPT_HISTORY: 'PROMPT_HISTORY',
  BOT_HISTORY: 'BOT_HISTORY',
  DEBUG_INFO: 'DEBUG_INFO',
} as const;

/** An element on offer. The content of a to-do list is that of its one to-do. */
export type IdeaResult = { uuid: string; elementType: ElementType; content: ElementContent };
type TextResult = { uuid: string; elementType: 'PROMPT_HISTORY' | 'BOT_HISTORY'; text: string };
type DebugResult = { uuid: string; elementType: 'DEBUG_INFO'; debugInfo: AiDebugInfo };
export type AiResult = IdeaResult | TextResult | DebugResult;

export const createAiId = () => randomString(16);

export const createPromptResult = (text: string): AiResult => ({
  uuid: createAiId(),
  elementType: AiResultType.PROMPT_HISTORY,
  text,
});

/** Content is built from plain text only: an answer can bring no link or markup onto a board. */
export function convertIdeaToResult({ type, text, hex = '' }: IdeaObject): AiResult | undefined {
  const uuid = createAiId();
  const textContent = convertSimpleStringToTiptapContent(text);

  if (type === IdeaType.COLOR) {
    if (!isHexColor(hex)) return undefined;
    const content = { ...getColorSwatchContent(hex, COLOR_DISPLAY_OPTIONS.HEX), ...(text && { caption: textContent }) };
    return { uuid, elementType: ElementType.COLOR_SWATCH_TYPE, content };
  }
  if (!text || type === IdeaType.FOLLOWUP) return undefined;
  if (type === IdeaType.OTHER) return { uuid, elementType: AiResultType.BOT_HISTORY, text };

  const elementType = type === IdeaType.TASK ? ElementType.TASK_LIST_TYPE : ElementType.CARD_TYPE;
  return { uuid, elementType, content: { textContent } };
}

export const convertConversationMessagesToResultObjects = (messages: AIConversationMessage[]) =>
  messages.flatMap(({ role, content, visibility }): AiResult[] => {
    if (role === 'user') return visibility.user ? [createPromptResult(content)] : [];
    return role === 'assistant'
      ? parseStructuredTextIdeas(content).flatMap((idea) => convertIdeaToResult(idea) ?? [])
      : [];
  });

export const getLastFollowups = (messages: AIConversationMessage[]) =>
  parseStructuredTextIdeas(messages.findLast(({ role }) => role === 'assistant')?.content ?? '')
    .filter(({ type }) => type === IdeaType.FOLLOWUP)
    .map(({ text }) => text);
