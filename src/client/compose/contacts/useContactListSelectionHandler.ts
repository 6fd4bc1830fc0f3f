import { difference, union, xor } from 'es-toolkit';
import { useState } from 'react';

/** The ticked addresses, which start as the recipients. "All" means those that the filter shows. */
export function useContactListSelectionHandler(recipients: readonly string[], visibleEmails: readonly string[]) {
  const [selectedContactEmails, setSelected] = useState(recipients);

  return {
    selectedContactEmails,
    toggleContact: (email: string) => setSelected(xor(selectedContactEmails, [email])),
    onSelectAll: () => setSelected(union(selectedContactEmails, visibleEmails)),
    onDeselectAll: () => setSelected(difference(selectedContactEmails, visibleEmails)),
    getUpdatedContacts: () => ({
      addedRecipients: difference(selectedContactEmails, recipients),
      removedRecipients: difference(recipients, selectedContactEmails),
    }),
  };
}
