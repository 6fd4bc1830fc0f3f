/** A new instance is made on every entry, so its fields live for one stay in the state. */
export abstract class StateMachineState<Action, Context> {
  static readonly stateKey: string = 'abstract-state';

  get stateKey(): string {
    return (this.constructor as typeof StateMachineState).stateKey;
  }

  onEnter?(context: Context): void;
  onAction?(action: Action, context: Context): void;
  onExit?(context: Context): void;

  /** The key of the state to move to, or nothing to stay. */
  abstract nextState(action: Action): string | null | undefined;
}

type StateClass<Action, Context> = { readonly stateKey: string; new (): StateMachineState<Action, Context> };

export class StateMachine<Action, Context> {
  currentState: StateMachineState<Action, Context>;
  private readonly validStatesMap: Map<string, StateClass<Action, Context>>;
  private isInitialised = false;

  constructor(states: readonly StateClass<Action, Context>[], initialState: StateClass<Action, Context>) {
    this.validStatesMap = new Map(states.map((state) => [state.stateKey, state]));
    this.currentState = this.getState(initialState.stateKey);
  }

  getState(key: string) {
    const State = this.validStatesMap.get(key);
    if (!State) throw new Error(`Unknown state ${key}`);
    return new State();
  }

  /** Makes at most one transition. The first action also enters the initial state. */
  onAction(action: Action, context: Context): void {
    if (!this.isInitialised) {
      this.isInitialised = true;
      this.currentState.onEnter?.(context);
    }
    this.currentState.onAction?.(action, context);

    const nextKey = this.currentState.nextState(action);
    if (!nextKey) return;

    const nextState = this.getState(nextKey);
    this.currentState.onExit?.(context);
    this.currentState = nextState;
    nextState.onEnter?.(context);
  }
}
