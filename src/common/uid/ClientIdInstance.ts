import type { ElementId } from '../elements/elementModel.ts';
import { getClientIdResponse } from './clientIdManager.ts';
import { createElementId } from './createElementId.ts';
import { TICK_MAX } from './uidConstants.ts';

export class ClientIdInstance {
  clientId = '';
  clientTick = 0;
  #isAssigned = false;

  constructor() {
    this.refreshClientId();
  }

  refreshClientId(): void {
    const { clientId, clientTick } = getClientIdResponse();
    this.clientId = clientId;
    this.clientTick = clientTick;
    this.#isAssigned = false;
  }

  /** Every process starts with the same client id; only one that the service handed out is unique. */
  assignClientId(clientId: string): void {
    this.clientId = clientId;
    this.#isAssigned = true;
  }

  getClientId(): string {
    return this.clientId;
  }

  getTick(): number {
    this.clientTick += 1;
    if (this.clientTick >= TICK_MAX) {
      if (this.#isAssigned) this.clientTick = 0;
      else this.refreshClientId();
    }
    return this.clientTick;
  }

  getElementId(): ElementId {
    // The tick comes first: using it up may replace the client id.
    const tick = this.getTick();
    return createElementId(this.getClientId(), tick);
  }
}

let globalInstance: ClientIdInstance | undefined;

/** The generator of comment ids. It counts apart from the store's tick, so new elements must not use it. */
export function getGlobalClientId(): ClientIdInstance {
  globalInstance ??= new ClientIdInstance();
  return globalInstance;
}
