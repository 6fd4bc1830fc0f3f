import { isLoopbackHost } from '#common/utils/loopback.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { EMAIL_REGEX } from '#common/validation/validationConstants.ts';

// A password may hold any character as it is, so the host begins after the last "@" that can stand before one.
const SETTING =
  /^(?<scheme>smtps?):\/\/((?<user>[^:]+):(?<password>.+)@)?(?<host>\[[\da-f:.]+\]|[^@/?#:[\]]+)(:(?<port>\d+))?\/?\?from=(?<sender>[^&]+)$/i;

const EXPLANATION =
  'QUORVINE_MAIL cannot be read. It is to look like smtps://user:password@mail.example.com?from=quorvine@example.com, with "%25" for each "%" in the password.';

export const MAX_CONNECTIONS = 3;

function decode(text = '') {
  try {
    return decodeURIComponent(text);
  } catch {
    return '';
  }
}

/** Answers the address that mails come from, and how the library reaches the server. */
export function readMailServer(setting: string) {
  const parts = setting.trim().match(SETTING)?.groups ?? {};
  const host = parts.host?.replace(/^\[|\]$/g, '') ?? '';
  const sender = decode(parts.sender);
  const auth = parts.user ? { user: decode(parts.user), pass: decode(parts.password) } : undefined;
  // The setting holds a password, so it is not repeated.
  if (!EMAIL_REGEX.test(sender) || (auth && !(auth.user && auth.pass))) throw new Error(EXPLANATION);

  const secure = parts.scheme?.toLowerCase() === 'smtps';
  // A mail server on this computer seldom has a certificate that can be checked, and nobody listens on the way to it.
  const isGuarded = (secure || auth !== undefined) && !isLoopbackHost(host);
  return {
    sender,
    transport: {
      ...{ host, port: parts.port ? Number(parts.port) : undefined, secure, auth },
      ...{ requireTLS: isGuarded, tls: { rejectUnauthorized: isGuarded } },
      ...{
        pool: true as const,
        maxConnections: MAX_CONNECTIONS,
        idleTimeout: 10 * SECOND,
        connectionTimeout: 20 * SECOND,
      },
      // Servers hang up on whoever names many receivers that they do not know.
      maxMessages: 10,
      // When the connection breaks off, the queue decides what becomes of the mail.
      maxRequeues: 0,
    },
  };
}
