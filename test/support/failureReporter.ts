import { relative } from 'node:path';
import type { Reporter as JourneyReporter, Suite, TestCase } from '@playwright/test/reporter';
import type { Reporter as UnitReporter } from 'vitest/node';

function print(title: string, tests: { name: string; command: string }[]) {
  if (tests.length === 0) return;
  console.log(`\n${title}`);
  for (const { name, command } of tests) console.log(`  ${name}\n    ${command}`);
}

const describeJourney = ({ title, location }: TestCase) => ({
  name: title,
  command: `npx playwright test ${relative('', location.file).replaceAll('\\', '/')}:${location.line}`,
});

/** For both test runners: says what failed and how to run that alone, ahead of the details, which can be long. */
export default class FailureReporter implements JourneyReporter, UnitReporter {
  private journeys?: Suite;

  onBegin(_config: unknown, journeys: Suite) {
    this.journeys = journeys;
  }

  onEnd() {
    const tests = this.journeys?.allTests() ?? [];
    const list = (outcome: string) => tests.filter((test) => test.outcome() === outcome).map(describeJourney);
    print('FAILED, each with the command that runs it alone:', list('unexpected'));
    print('Passed only at the second try:', list('flaky'));
  }

  onTestRunEnd(...[modules]: Parameters<NonNullable<UnitReporter['onTestRunEnd']>>) {
    const failed = modules.flatMap((module) =>
      module.ok() ? [] : [{ name: module.relativeModuleId, command: `npx vitest run ${module.relativeModuleId}` }],
    );
    print('FAILED, each with the command that runs it alone:', failed);
  }
}
