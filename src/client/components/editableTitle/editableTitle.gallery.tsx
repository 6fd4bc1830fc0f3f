import { type ComponentProps, useState } from 'react';
import { Specimen } from '../../gallery/Specimen.tsx';
import { EditableTitle } from './EditableTitle.tsx';

function Title({ initialValue, ...props }: Partial<ComponentProps<typeof EditableTitle>>) {
  const [title, setTitle] = useState(initialValue);
  const [isEditing, setEditing] = useState(false);
  return (
    <EditableTitle
      isEditable
      {...props}
      element={undefined}
      elementId="sample"
      initialValue={title}
      isEditing={isEditing}
      onStartEditing={() => setEditing(true)}
      onStopEditing={() => setEditing(false)}
      onUpdate={(update) => setTitle(update.title)}
    />
  );
}

export const EditableTitles = () => (
  <Specimen label="Editable, limited, with search hits, read-only" stacked>
    <Title initialValue="Courtyard garden" selectAllOnEdit />
    <Title initialValue="Twelve only" maxLength={12} />
    <Title initialValue="The café and the Cafe terrace" filterQuery="cafe" />
    <Title initialValue="Somebody else's board" isEditable={false} />
  </Specimen>
);
