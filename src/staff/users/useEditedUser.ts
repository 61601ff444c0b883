import { useMemo, useState } from 'react';
import type { UserId } from '#rules/records/ids.ts';
import type { AdminUserRecord } from '#rules/records/staffPeople.ts';

interface EditedUser<Draft> {
  id: UserId;
  /** The fields that were changed here. */
  changes: Partial<Draft>;
}

/**
 * The user or bot whose edit dialog is open, and what was typed into it. The panel holds both: when a poll drops the user the
 * dialog is hidden, and it continues when he comes back. Untouched fields follow the list, so that saving does not undo
 * what the player or other staff have changed meanwhile.
 */
export function useEditedUser<Draft extends object, User extends { id: UserId } = AdminUserRecord>(
  rows: readonly User[],
  draftOf: (user: User) => Draft,
) {
  const [edited, setEdited] = useState<EditedUser<Draft> | null>(null);
  const [isSaving, setSaving] = useState(false);
  const user = edited && rows.find(({ id }) => id === edited.id);
  /** Null while no dialog is open. */
  const current = useMemo(() => {
    if (!edited || !user) return null;
    const present = draftOf(user);
    return { id: user.id, user, present, draft: { ...present, ...edited.changes } };
  }, [edited, user, draftOf]);
  return {
    current,
    /** Meanwhile the dialog stays open, and its fields as they are. */
    isSaving,
    setSaving,
    open: ({ id }: User) => setEdited({ id, changes: {} }),
    change: (change: Partial<Draft>) =>
      setEdited((held) => held && { ...held, changes: { ...held.changes, ...change } }),
    /** Does nothing when another user's dialog has been opened since. */
    close: (userId: UserId) => setEdited((held) => (held?.id === userId ? null : held)),
  };
}

export type UserEdit<Draft extends object, User extends { id: UserId } = AdminUserRecord> = ReturnType<
  typeof useEditedUser<Draft, User>
>;
