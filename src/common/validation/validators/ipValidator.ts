const PART = String.raw`(?:25[0-5]|2[0-4]\d|1\d\d|[1-9]?\d)`;

const IP_ADDRESS_REGEX = new RegExp(String.raw`^${PART}(?:\.${PART}){3}$`);

export const isValidIp = (text: string) => IP_ADDRESS_REGEX.test(text);

/** The three ranges of private networks only: loopback and link-local addresses are not among them. */
export const isPrivateIp = (text: string) => /^(?:10|192\.168|172\.(?:1[6-9]|2\d|3[01]))\./.test(text);
