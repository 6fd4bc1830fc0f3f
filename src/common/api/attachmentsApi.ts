export const TRACK_DOWNLOAD_ROUTE = 'elements/attachments/track-download';
