// Ideas travel inside messages as "structured text": lines of `key: value`, with `###` between two ideas.

export const IdeaType = { OTHER: 'other', IDEA: 'idea', COLOR: 'color', TASK: 'task', FOLLOWUP: 'followup' } as const;
export type IdeaType = (typeof IdeaType)[keyof typeof IdeaType];

export type IdeaObject = { type: IdeaType; text: string; hex?: string };

export const IDEA_SEPARATOR = '\n###\n';

/**
 * Tied to the start of the line, so that a word that merely ends in "type" begins no idea.
 */
const TYPE_LINE = /^\s*type\s*:/i;
const MACHINE = String.raw`(?:AI\s|artificial intelligence|language model)`;
/**
 * Tied to the start of the text, and `.` stops at a line break, so an apology in a later paragraph
 * does not turn an idea into a refusal.
 */
const AI_PROMPT_COMPLETION_FAILURE_REGEX = new RegExp(
  String.raw`^(?:I(?:'m)?\s.*(?:sorry|apologize|ethical|moral)|sorry.*${MACHINE}|as\san\s${MACHINE}|.*I\scannot.*(?:illegal|unethical))`,
  'i',
);

/**
 * Four characters are taken as one token, rounded up, and three are added: 10 characters give 3 +
 * 3 = 6.
 */
export const getEstimatedTokenLength = (text: string) => Math.ceil(text.length / 4) + 3;

export const convertIdeaToStructuredText = ({ type, hex = '', text }: IdeaObject) =>
  type === IdeaType.COLOR ? `type: ${type}\nhex: ${hex}\ntext: ${text}` : `type: ${type}\ntext: ${text}`;

export const convertIdeasToStructuredText = (ideas: IdeaObject[]) =>
  ideas.map(convertIdeaToStructuredText).join(IDEA_SEPARATOR);

/**
 * The whole value has to match: "Idea" gives `idea`, while "ideas" or an empty value gives
 * `other`.
 */
const getIdeaTypeFromText = (text: string) =>
  Object.values(IdeaType).find((type) => type === text.toLowerCase()) ?? IdeaType.OTHER;

const isMarkdownList = (line: string) => /^[-*]\s|\d\./.test(line);
/**
 * Each fence adds one piece to the split, so an even number of pieces means an odd number of
 * fences: a code block is still open.
 */
const isCodeBlockContext = (text: string) => text.split('```').length % 2 === 0;

/**
 * The parser drops blank lines, so paragraphs get theirs back here. List items and lines of an
 * open code block follow after a single break.
 */
const appendTextLine = (text: string, line: string) =>
  `${text}${isMarkdownList(line) || isCodeBlockContext(text) ? '\n' : '\n\n'}${line}`;

/** Text without a type is an idea, unless it is a refusal. */
function validateOrConvertConversationalIdeas(idea: IdeaObject): IdeaObject {
  // An idea with an empty text keeps the type `other`.
  const isIdea = idea.type === IdeaType.OTHER && idea.text && !AI_PROMPT_COMPLETION_FAILURE_REGEX.test(idea.text);
  return isIdea ? { ...idea, type: IdeaType.IDEA } : idea;
}

function parseStructuredTextIdea(lines: string[]): IdeaObject {
  const idea: IdeaObject = { type: IdeaType.OTHER, text: '' };
  for (const line of lines) {
    const colon = line.indexOf(':');
    const key = colon < 0 ? undefined : line.slice(0, colon).trim().toLowerCase();
    const value = line.slice(colon + 1).trim();

    // A line with an unknown key, such as "Notes: buy milk", is part of the text and is kept
    // whole, key included.
    if (key === 'type') idea.type = getIdeaTypeFromText(value);
    else if (key === 'hex') idea.hex = value;
    else idea.text = key === 'text' ? `${idea.text}\n${value}` : appendTextLine(idea.text, line);
  }
  // The collected text begins with a line break. It is trimmed first because the refusal pattern
  // looks at the very start.
  return validateOrConvertConversationalIdeas({ ...idea, text: idea.text.trim() });
}

/** Takes any text. A second type line begins a new idea, as a separator does. */
export function parseStructuredTextIdeas(text: string): IdeaObject[] {
  const blocks: string[][] = [[]];
  for (const line of text.split(/\r?\n/)) {
    const block = blocks.at(-1) ?? [];
    if (line.trim().startsWith('###')) blocks.push([]);
    else if (TYPE_LINE.test(line) && block.some((earlier) => TYPE_LINE.test(earlier))) blocks.push([line]);
    else if (line.trim()) block.push(line);
  }
  // Separators at the ends or in a row leave empty blocks. Without them, a text of blank lines
  // alone gives no ideas.
  return blocks.filter((block) => block.length > 0).map(parseStructuredTextIdea);
}
