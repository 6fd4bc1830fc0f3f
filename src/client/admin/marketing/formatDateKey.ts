import { formatDate } from '#common/utils/formatDate.ts';

/** With a time of day the key is read in local time, so it stays its own day in every zone. */
export const formatDateKey = (key: string) => formatDate(new Date(`${key}T12:00`), 'd mmm yy');
