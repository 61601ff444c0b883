import { useState } from 'react';
import type { AdminUserRecord } from '#runtime/rules/records/staffPeople.ts';

interface EditedUser<Draft> {
  id: string;
  /** The draft as it was when the dialog opened. */
  opened: Draft;
  draft: Draft;
}

/**
 * The user or bot whose edit dialog is open, and what was typed into it. The panel holds both: when a poll drops the user the
 * dialog is hidden, and it continues when he comes back.
 */
export function useEditedUser<Draft extends object, User extends { id: string } = AdminUserRecord>(
  rows: readonly User[],
  draftOf: (user: User) => Draft,
) {
  const [edited, setEdited] = useState<EditedUser<Draft> | null>(null);
  const user = edited && rows.find(({ id }) => id === edited.id);
  return {
    /** Null while no dialog is open. */
    current: edited && user ? { ...edited, user } : null,
    open: (opened: User) => {
      const draft = draftOf(opened);
      setEdited({ id: opened.id, opened: draft, draft });
    },
    change: (change: Partial<Draft>) =>
      setEdited((held) => held && { ...held, draft: { ...held.draft, ...change } }),
    /** Does nothing when another user's dialog has been opened since. */
    close: (userId: string) => setEdited((held) => (held?.id === userId ? null : held)),
  };
}

export type UserEdit<Draft extends object, User extends { id: string } = AdminUserRecord> = ReturnType<
  typeof useEditedUser<Draft, User>
>;
