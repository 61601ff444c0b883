/*
 * A label styled as a button around a file input, which passes the first chosen file to openFile.
 */
import type { ChangeEvent, ReactNode } from 'react';
import { openFile } from '../document/files.ts';

interface FileButtonProps {
  kind: 'json' | 'image';
  accept: string;
  children: ReactNode;
}

function handleChosenFile({ target }: ChangeEvent<HTMLInputElement>, kind: FileButtonProps['kind']) {
  // The file must be taken before the value is cleared, because clearing also empties the input's
  // file list.
  const file = target.files?.[0];
  // The same file can then be chosen again.
  target.value = '';
  // A dialog closed without a choice leaves no file to open.
  if (file) openFile(file, kind);
}

export function FileButton({ kind, accept, children }: FileButtonProps) {
  return (
    <label className="file-button">
      {children}
      <input
        type="file"
        className="file-input"
        accept={accept}
        onChange={(event) => handleChosenFile(event, kind)}
      />
    </label>
  );
}
