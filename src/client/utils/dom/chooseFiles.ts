/** The field is on no page, because the menu is gone long before the user has chosen. */
export function chooseFiles(onChosen: (files: File[]) => void) {
  const input = Object.assign(document.createElement('input'), { type: 'file', multiple: true });
  input.addEventListener('change', () => onChosen([...(input.files ?? [])]));
  input.click();
}
