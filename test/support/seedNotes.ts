import { createBatchAction } from '#common/actions/batchActions.ts';
import { splitAction } from '#common/actions/splitAction.ts';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { ELEMENT_CREATE } from '#common/elements/elementConstants.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { createElementId } from '#common/uid/createElementId.ts';
import { randomString } from '#common/uid/randomString.ts';
import type { TestAccount } from '#server/testing/apiClient.ts';
import { connectSocket } from '#server/testing/testSocket.ts';

/** Puts notes on the account's home board, at positions in grid units, stacked in their order. */
export async function seedNotes(origin: string, account: TestAccount, notes: { text: string; x: number; y: number }[]) {
  const actions = notes.map(({ text, x, y }, order) => ({
    type: ELEMENT_CREATE,
    id: createElementId(randomString(6), order),
    elementType: ElementType.CARD_TYPE,
    location: onCanvas(account.homeId, x, y, order),
    content: { textContent: convertSimpleStringToTiptapContent(text) },
    sync: true,
  }));

  const { socket, send } = await connectSocket(origin, account);
  for (const part of splitAction(createBatchAction({ actions, sync: true }))) {
    const answer = await send(part);
    if (answer.status !== 200) throw new Error(`The notes were refused: ${JSON.stringify(answer)}`);
  }
  socket.close();
}
