import { CmsEntityId } from '#client/cms/cmsConstants.ts';
import { getCmsData } from '#client/cms/cmsSelector.ts';
import { logger } from '#client/logger/logger.ts';
import type { AppDispatch, RootState } from '#client/store/storeTypes.ts';
import { asyncResource } from '#client/utils/services/http/asyncResource/asyncResource.ts';
import { AsyncResourceType } from '#client/utils/services/http/asyncResource/asyncResourceConstants.ts';
import { http } from '#client/utils/services/http/http.ts';
import { AI_SHORTCUTS_ENTRY, type AIConversationMessage, type PromptShortcut } from '#common/api/aiApi.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import { getCurrentBoardContentPrompt } from './boardContentPrompt.ts';

const PROMPT_SHORTCUT_METHODS = new Map([['getCurrentBoardContentPrompt', getCurrentBoardContentPrompt]]);
const FALLBACK_ROOT: PromptShortcut = { id: 'root-error', isRoot: true, children: [] };

export const GENERATE_MORE_PROMPT_SHORTCUT: PromptShortcut = {
  id: 'generate-more',
  promptText: 'Generate more like this',
  children: [],
};

export const getFollowupRoot = (followups: string[]): PromptShortcut => ({
  id: 'followup-root',
  isRoot: true,
  question: 'Build on these ideas',
  children: [GENERATE_MORE_PROMPT_SHORTCUT, ...followups.map((text) => ({ id: text, promptText: text, children: [] }))],
});

export const fetchAiAssistantShortcuts = (segment?: string | null) =>
  asyncResource(
    AsyncResourceType.cms,
    CmsEntityId.AI_ASSISTANT_SHORTCUTS,
  )(async () => {
    try {
      const response = await http<{ prompt: PromptShortcut }>({
        url: `cms/${AI_SHORTCUTS_ENTRY}`,
        params: { segment },
      });
      return { ...response, data: response.data.prompt };
    } catch (error) {
      logger.error('Error loading assistant shortcuts', error);
      // The fallback expires at once, so that the next opening of the popup asks anew.
      return { ...FALLBACK_ROOT, asyncResource: { expiry: getCurrentTime() } };
    }
  });

export const getRootPromptShortcut = (state: RootState) =>
  (getCmsData(CmsEntityId.AI_ASSISTANT_SHORTCUTS)(state) as PromptShortcut | undefined) ?? FALLBACK_ROOT;

export const getPromptMethod = ({ getPromptMethodName = '' }: PromptShortcut) =>
  PROMPT_SHORTCUT_METHODS.get(getPromptMethodName);

export const createUserPromptMessage = (
  content: string,
  visibility = { user: true, assistant: true },
): AIConversationMessage => ({ role: 'user', content, visibility });

const createHiddenMessage = (content: string) => createUserPromptMessage(content, { user: false, assistant: true });

export const constructMessagesFromPromptShortcuts = (shortcuts: PromptShortcut[], dispatch: AppDispatch) =>
  shortcuts.flatMap((shortcut) => {
    const { promptText = '', assistantPromptText } = shortcut;
    const method = getPromptMethod(shortcut);
    if (!method) return [createUserPromptMessage(assistantPromptText || promptText)];

    const hiddenTexts = [...(assistantPromptText ? [assistantPromptText] : []), dispatch(method())];
    const shown = createUserPromptMessage(promptText, { user: true, assistant: false });
    return [shown, ...hiddenTexts.map(createHiddenMessage)];
  });

/** The assistant gets one message, however many steps made up the prompt. */
export function combineAssistantPromptMessage(messages: AIConversationMessage[]) {
  if (messages.length === 1) return messages;

  const read = messages.filter(({ visibility }) => visibility.assistant);
  const content = read.map((message) => message.content).join(' ');
  if (read.every(({ visibility }) => visibility.user)) return [createUserPromptMessage(content)];
  return [...messages.filter(({ visibility }) => visibility.user), createHiddenMessage(content)];
}
