/** For the log. Strangers choose addresses, and other servers repeat them. */
export const toLine = (text: string) => text.replace(/[\s\p{Cc}]+/gu, ' ');

/**
 * Says in the log that something fails, and again only when it fails for another reason or works again: it is tried every
 * few seconds, for days if need be.
 */
export function createComplaint(failure: string, recovery: string) {
  let known = '';
  return {
    make(reason: string) {
      if (reason !== known) console.error(`${failure}: ${toLine(reason)}`);
      known = reason;
    },
    end() {
      if (known) console.warn(recovery);
      known = '';
    },
  };
}
