import type { Action, ActionFlags, AppAction } from './actionTypes.ts';

export const BATCH_ACTION_TYPE = 'BATCH_ACTION_TYPE';
export const BATCH_ACTION_IGNORE_NEXT = 'BATCH_ACTION_IGNORE_NEXT';

/** Several actions that travel as one: one dispatch, one redraw, one message. Members may be batches. */
export type BatchAction = { type: typeof BATCH_ACTION_TYPE; payload: AppAction[] } & ActionFlags;

export const isBatchAction = (action: Action): action is BatchAction => action.type === BATCH_ACTION_TYPE;

export const createBatchAction = <Options extends { actions: readonly Action[] } & ActionFlags>({
  actions,
  ...fields
}: Options): BatchAction & Omit<Options, 'actions'> => ({
  type: BATCH_ACTION_TYPE,
  payload: actions.map((action) => ({ ...action, batched: true })),
  ...fields,
});

/** As a member of a batch, this action has the batch split and its members of the given types dropped. */
export const createBatchActionMetadata = (ignoreActions: string[]) =>
  ({ type: BATCH_ACTION_IGNORE_NEXT, ignoreActions }) as const;
type BatchIgnoreAction = ReturnType<typeof createBatchActionMetadata>;

/** The members of a batch, each saying where the batch came from, so that it can be judged alone. */
export function getBatchMembers({ payload, remote, mainProcess, clientProcess }: BatchAction): AppAction[] {
  if (!remote && !mainProcess && !clientProcess) return payload;

  const origin = {
    ...(remote && { remote }),
    ...(mainProcess && { mainProcess }),
    ...(clientProcess && { clientProcess }),
  };
  return payload.map((member) => ({ ...member, ...origin }));
}

/** The single actions that an action stands for, in order: itself, or the members of a batch at any depth. */
export const flattenBatch = (action: AppAction): AppAction[] =>
  isBatchAction(action) ? getBatchMembers(action).flatMap(flattenBatch) : [action];

/** A batch without others in it, whose members say themselves where they come from. */
export const createFlatBatch = (payload: AppAction[]): BatchAction => ({ type: BATCH_ACTION_TYPE, payload });

/** The types that the batch's ignore marker lists. A batch that lists any travels as its members, never whole. */
export const getIgnoredActionTypes = ({ payload }: BatchAction): string[] =>
  payload.find((member): member is BatchIgnoreAction => member.type === BATCH_ACTION_IGNORE_NEXT)?.ignoreActions ?? [];
