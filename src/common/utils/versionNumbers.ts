const VERSION_PATTERN = /^\d+\.\d+\.\d+(-[0-9a-z]+([.-][0-9a-z]+)*)?$/i;

/** Whether the text is a version such as "4.0.0-beta.2". Such a text is also safe as the name of a folder. */
export const isVersion = (value: unknown): value is string => typeof value === 'string' && VERSION_PATTERN.test(value);

const compareByNumbers = (first: string, second: string) => first.localeCompare(second, 'en', { numeric: true });

/** Answers a negative number when the first is the older. A pre-release comes before its release. */
export function compareVersions(first: string, second: string) {
  const [firstNumber = '', firstLabel] = first.split(/-(.*)/);
  const [secondNumber = '', secondLabel] = second.split(/-(.*)/);
  const order = compareByNumbers(firstNumber, secondNumber);
  if (order !== 0) return order;
  if (firstLabel && secondLabel) return compareByNumbers(firstLabel, secondLabel);
  return Number(!firstLabel) - Number(!secondLabel);
}

export const isNewerVersion = (version: string, other: string) => compareVersions(version, other) > 0;
