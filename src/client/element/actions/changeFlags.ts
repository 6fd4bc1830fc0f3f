import { getCurrentTime } from '#common/utils/timeUtil.ts';

export type ChangeOptions = {
  /** False keeps the change in this client. */
  sync?: boolean;
  silent?: boolean;
  /** Without one the change joins the open undo operation, or else is an undo step of its own. */
  transactionId?: number;
};

export const getChangeFlags = ({ sync = true, silent, transactionId }: ChangeOptions) => ({
  sync,
  timestamp: getCurrentTime(),
  ...(silent !== undefined && { silent }),
  ...(transactionId !== undefined && { transactionId }),
});
