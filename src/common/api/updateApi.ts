export const UPDATE_PATH = '/update';
export const UPDATE_FEED_FILE = 'latest.json';

/** The feed's entry. `file` lies beside the feed; `sha512` and `signature` (Ed25519) are in base64. */
export type Release = {
  version: string;
  file: string;
  size: number;
  sha512: string;
  releaseDate: string;
  signature: string;
};

/** The version is signed with the content, so that an old release cannot be offered as a new one. */
export const getSignedText = ({ version, size, sha512 }: Pick<Release, 'version' | 'size' | 'sha512'>) =>
  ['Quorvine release', version, size, sha512].join('\n');

export const isReleaseFileName = (value: unknown): value is string =>
  typeof value === 'string' && /^\w[\w.-]*$/.test(value);
