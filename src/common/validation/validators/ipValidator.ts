const PART = String.raw`(?:25[0-5]|2[0-4]\d|1\d\d|[1-9]?\d)`;

const IP_ADDRESS_REGEX = new RegExp(String.raw`^${PART}(?:\.${PART}){3}$`);

export const isValidIp = (text: string) => IP_ADDRESS_REGEX.test(text);

/**
 * Whether the address lies in one of the three ranges of private networks, which loopback and link-local ones do not.
 */
export const isPrivateIp = (text: string) => /^(?:10|192\.168|172\.(?:1[6-9]|2\d|3[01]))\./.test(text);
