import type { ChangeEvent, Ref } from 'react';

type FileInputProps = {
  id: string;
  /** Its `click` opens the file chooser. */
  ref?: Ref<HTMLInputElement>;
  accept?: string;
  multiple?: boolean;
  uploadFile?: (file: File) => unknown;
  /** Wins over `uploadFile`. */
  uploadMultipleFiles?: (files: File[]) => unknown;
};

export function FileInput({ id, accept = 'image/*', uploadFile, uploadMultipleFiles, ...props }: FileInputProps) {
  function handleChange({ currentTarget: input }: ChangeEvent<HTMLInputElement>) {
    const files = [...(input.files ?? [])];
    // The field is emptied, or choosing the same file again would be no change.
    input.value = '';
    if (!files[0]) return;
    if (uploadMultipleFiles) uploadMultipleFiles(files);
    else uploadFile?.(files[0]);
  }

  const name = `file-input-${id}`;
  return (
    <input
      {...props}
      className="FileInput"
      type="file"
      id={name}
      name={name}
      accept={accept}
      hidden
      onChange={handleChange}
    />
  );
}
