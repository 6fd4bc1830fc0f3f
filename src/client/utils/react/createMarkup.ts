/** Cleans nothing: markup from elsewhere goes through the sanitiser first. */
export const createMarkup = (html: string) => ({ __html: html });
