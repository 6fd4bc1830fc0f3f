import { getCurrentTime } from '#common/utils/timeUtil.ts';

export type ChangeOptions = {
  /** Whether the change is sent. False keeps it in this client. */
  sync?: boolean;
  silent?: boolean;
  /** The undo operation. Without one the change joins the open operation, or else is an undo step of its own. */
  transactionId?: number;
};

export const getChangeFlags = ({ sync = true, silent, transactionId }: ChangeOptions) => ({
  sync,
  timestamp: getCurrentTime(),
  ...(silent !== undefined && { silent }),
  ...(transactionId !== undefined && { transactionId }),
});
