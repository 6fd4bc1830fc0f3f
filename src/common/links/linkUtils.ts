import { urlValidator } from '../validation/validators/textValidators.ts';

/** Whether the text is one web address and nothing else. */
export const isTextLink = (text: string | null | undefined) => !!text && !urlValidator(text);
