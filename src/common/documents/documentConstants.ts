export const DOCUMENT_DISPLAY_NAME = 'Document';
export const DOCUMENT_TITLE_EDITOR_KEY = 'DOCUMENT_TITLE';
export const DOCUMENT_DEFAULT_TITLE = 'New Document';

/** The longest title that a note keeps whole when it becomes a document. */
export const DOCUMENT_TITLE_CHAR_LIMIT = 60;

export const DOCUMENT_MODAL_EDITOR_KEY = 'DOCUMENT-MODAL';
export const DOCUMENT_MODAL_TITLE_EDITOR_KEY = 'DOCUMENT-MODAL-TITLE';
