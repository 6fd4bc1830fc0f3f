/** The rules run in this order: each counts on what those before it have taken away. */
const QUOTE_RULES: readonly (readonly [RegExp, string])[] = [
  [/(^|\W)"(\S)/g, '$1“$2'],
  [/(“[^"]*)"([^"]*$|[^“"]*“)/g, '$1”$2'],
  [/(\D)"/g, '$1”'],
  [/(^|\W)'(\S)/g, '$1‘$2'],
  [/([a-z])'([a-z])/gi, '$1’$2'],
  [/(‘[^']*|[a-z])'(\D|$)/gi, '$1’$2'],
];

/** A straight quote after a digit is a measure, and stays. */
export const convertFancyQuotes = (text: string) =>
  QUOTE_RULES.reduce((converted, [pattern, replacement]) => converted.replace(pattern, replacement), text);

export const toMailText = (message: string) => message.split('\n').map(convertFancyQuotes).join('\n');
