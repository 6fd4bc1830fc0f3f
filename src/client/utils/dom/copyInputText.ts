/** Answers whether the text reached the clipboard. It stays selected either way, to be copied by hand. */
export async function copyInputText(input: HTMLInputElement | HTMLTextAreaElement): Promise<boolean> {
  input.focus();
  input.select();
  try {
    await navigator.clipboard.writeText(input.value);
    return true;
  } catch {
    // Embedded pages and pages without TLS have no access to the clipboard, but may still have the old command.
    return document.execCommand?.('copy') ?? false;
  }
}
