import { isAddress, isLinkAnEmail } from '#client/components/documentEditor/linkUrls.ts';
import { isColorText } from '#common/colors/colorConversionUtil.ts';
import { type JsonContent, JsonNodeType } from '#common/documentEditor/jsonContent.ts';
import { isValidIp } from '#common/validation/validators/ipValidator.ts';

export type ConversionKind = 'link' | 'swatch' | 'taskList';

export const ALL_UNIVERSAL_CARD_CONVERSIONS: readonly ConversionKind[] = ['link', 'swatch', 'taskList'];
export const TASK_ONLY: readonly ConversionKind[] = ['taskList'];
export const LINK_AND_SWATCH_CONVERSIONS: readonly ConversionKind[] = ['link', 'swatch'];

const TASK_LIST_REGEX = /^\[[ x]?\]$/;

const isOnlyLinkText = (text: string) => (isAddress(text) && !isLinkAnEmail(text)) || isValidIp(text);

/** Whether the text is a colour and nothing else. Without its "#", a word such as "decade" would be one. */
const isOnlyColorText = (text: string) => /[#(]/.test(text) && isColorText(text);

const isOnlyTaskListText = (text: string) => TASK_LIST_REGEX.test(text);

/** The text of a note that is one plain paragraph, and what it could become. */
export function findConversion({ content: blocks }: JsonContent): { kind: ConversionKind; text: string } | undefined {
  const [{ type, content: runs = [] } = { type: undefined }] = blocks;
  if (blocks.length !== 1 || type !== JsonNodeType.paragraph) return undefined;

  const text = runs
    .map((run) => run.text ?? '\n')
    .join('')
    .trim();
  if (isOnlyLinkText(text)) return { kind: 'link', text };
  if (isOnlyColorText(text)) return { kind: 'swatch', text };
  return isOnlyTaskListText(text) ? { kind: 'taskList', text } : undefined;
}
