import { createHmac, randomBytes } from 'node:crypto';
import { type JWTPayload, jwtVerify, SignJWT } from 'jose';
import { readSecretFile } from '#server/database/secretFile.ts';

/** Stands in a token's header, so that a token of one kind never passes as one of another. */
type TokenKind = 'session' | 'permission' | 'upload';

export function createSigner(dataDir: string) {
  const secret = readSecretFile(dataDir, 'secret', () => randomBytes(32));
  return {
    sign: (kind: TokenKind, claims: JWTPayload) =>
      new SignJWT(claims).setProtectedHeader({ alg: 'HS256', typ: kind }).sign(secret),

    /** A short signature of a text, for a link. Its purpose keeps it from passing as any other. */
    stamp: (purpose: 'unsubscribe', text: string) =>
      createHmac('sha256', secret).update(`${purpose} ${text}`).digest('base64url'),

    /** The claims that the token was signed with; undefined for anything that this service did not sign. */
    verify: <Claims>(kind: TokenKind, token: string) =>
      jwtVerify<Claims>(token, secret, { algorithms: ['HS256'], typ: kind }).then(
        ({ payload }): Claims => payload,
        () => undefined,
      ),
  };
}

export type Signer = ReturnType<typeof createSigner>;
