import type { Readable } from 'node:stream';
import type { PermissionHolder } from '#common/permissions/permissionResolver.ts';
import type { Origin, Session } from '../components/sessions/sessionStore.ts';
import type { StoredUser } from '../components/users/userStore.ts';
import type { ServiceContext } from '../serviceContext.ts';
import type { Fields } from './input.ts';

export type GuestCall = ServiceContext & {
  params: Partial<Record<string, string>>;
  query: Fields;
  body: Fields;
  origin: Origin;
  cookie?: string;
  /** The origin of the stored files, under the name by which the caller has reached the service. */
  filesOrigin: string;
  session?: Session;
  user?: StoredUser;
  holder: PermissionHolder;
  /** Whose turn it is, and whose limits count: the user, or else the network address. */
  caller: string;
  setHeaders(headers: Record<string, string | number>): void;
};

export type UserCall = GuestCall & { session: Session; user: StoredUser };

/** A handler answers plain data, `JsonText`, `Binary` or a `Redirect`, and refuses by throwing an `AppError`. */
export type Route = { method: 'GET' | 'POST' | 'PUT' | 'DELETE'; path: string } & (
  | { access?: 'user'; handle(call: UserCall): unknown }
  // A guest route may be called without a token; an open one even with a wrong token.
  | { access: 'guest' | 'open'; handle(call: GuestCall): unknown }
);

/** An answer that is JSON already, or a body that is still to be parsed. */
export class JsonText {
  readonly text: string;

  constructor(text: string) {
    this.text = text;
  }
}

export class Binary {
  readonly data: Buffer | Readable;
  readonly contentType: string;

  constructor(data: Buffer | Readable, contentType: string) {
    this.data = data;
    this.contentType = contentType;
  }
}

/** Sends the browser on. Parameters without a value are left out. */
export class Redirect {
  readonly url: string;

  constructor(url: string, query: Record<string, string | undefined> = {}) {
    const search = new URLSearchParams();
    for (const [key, value] of Object.entries(query)) if (value) search.set(key, value);
    this.url = search.size > 0 ? `${url}?${search}` : url;
  }
}
