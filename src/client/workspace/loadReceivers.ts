/** What takes the files and texts that somebody brings along, and shows them at once, also while there is no connection. */
export const loadReceivers = () =>
  Promise.all([
    import('../element/attachments/createFileElements.ts'),
    import('../element/attachments/FileTransferToast.tsx'),
    import('../element/file/FileContainer.tsx'),
    import('../element/image/ImageContainer.tsx'),
    import('../element/link/LinkContainer.tsx'),
    import('./clipboard/pasteActions.ts'),
    import('./clipboard/parsePastedHtml.ts'),
    import('./clipboard/parsePastedTable.ts'),
    import('#common/documentEditor/conversion/convertMarkdown.ts'),
  ]);
