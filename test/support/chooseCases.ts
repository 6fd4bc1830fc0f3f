/**
 * Of a table that takes minutes, each test run plays a part. QUORVINE_UNDO_PAIRS asks for another one, such as "2/3", for
 * all of them by "all", or for those whose description holds the given words.
 */
export function chooseCases<Case>(cases: readonly Case[], describe: (each: Case) => string, usualParts: number) {
  const choice = process.env.QUORVINE_UNDO_PAIRS ?? '';
  const [, part, parts] = choice.match(/^(\d+)\/(\d+)$/) ?? ['', 1, choice ? 1 : usualParts];
  const words = choice === 'all' || /^\d/.test(choice) ? '' : choice;
  return cases
    .filter((each) => describe(each).includes(words))
    .filter((_each, index) => index % Number(parts) === Number(part) - 1);
}
