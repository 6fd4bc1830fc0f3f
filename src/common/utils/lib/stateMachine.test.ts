import { expect, it } from 'vitest';
import { StateMachine, StateMachineState } from './stateMachine.ts';

/** Goes to the state that the action names and writes its hooks into the context. */
class Open extends StateMachineState<string, string[]> {
  static override readonly stateKey: string = 'open';
  override onEnter = (log: string[]) => log.push(`enter ${this.stateKey}`);
  override onAction = (_action: string, log: string[]) => log.push(`act ${this.stateKey}`);
  override onExit = (log: string[]) => log.push(`exit ${this.stateKey}`);
  nextState = (action: string) => action;
}

class Shut extends Open {
  static override readonly stateKey = 'shut';
}

it('enters with the first action and makes one transition for each', () => {
  const log: string[] = [];
  const machine = new StateMachine([Open, Shut], Open);
  machine.onAction('shut', log);
  machine.onAction('', log);
  expect(log).toEqual(['enter open', 'act open', 'exit open', 'enter shut', 'act shut']);
});

it('stays where it is when the next state is unknown', () => {
  const log: string[] = [];
  expect(() => new StateMachine([Open], Open).onAction('shut', log)).toThrow('Unknown state shut');
  expect(log).not.toContain('exit open');
});
