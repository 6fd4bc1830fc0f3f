/** An address copied from a browser, with its words in their own script. Characters other than letters stay encoded. */
export const toReadableUrl = (url: string) =>
  url.replace(/(%[89a-f][\da-f])+/gi, (encoded) => {
    try {
      const decoded = decodeURIComponent(encoded);
      return /^[\p{L}\p{M}\p{N}]+$/u.test(decoded) ? decoded : encoded;
    } catch {
      return encoded;
    }
  });
