/** A PNG that is one pixel wide and high. */
const THUMB = /^data:image\/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAAB.{0,1000}$/;

/**
 * Whether the address is a thumb, as the service writes it out. A few bytes of any other picture can unpack, or repeat a
 * shape, until no window that shows it answers any more.
 */
export const isThumb = (address: string) => THUMB.test(address);
