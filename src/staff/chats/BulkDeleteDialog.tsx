/*
 * Asks for a message count and deletes the chats of rooms that have fewer messages than that. The
 * number of affected rooms is previewed from the loaded list, but the server receives just the
 * threshold and decides for itself. After a deletion the list is reloaded, the dialog closes and a
 * toast reports the server's own counts.
 */
import { useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { postAdminRoomChatsBulkDelete } from '#core/rest/staff/adminRooms.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { RoomChatSummary } from '#rules/records/staffRooms.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import { formatNumber } from '#ui/text/format.ts';
import { ErrorNotice } from '../lists/ListNotice.tsx';
import { readWholeNumber } from '../lists/wholeNumber.ts';

interface BulkDeleteFormProps {
  /** As last loaded. */
  rooms: readonly RoomChatSummary[];
  /**
   * Owned by the parent, which also blocks its own buttons with it while the deletion runs.
   */
  isDeleting: boolean;
  onDeletingChange: (isDeleting: boolean) => void;
  reload: () => Promise<void>;
  onClose: () => void;
}

/** Deletes the chats of all rooms with few messages. */
export function BulkDeleteDialog({ open, ...form }: BulkDeleteFormProps & { open: boolean }) {
  return (
    <AppDialog
      open={open}
      onClose={form.onClose}
      title="حذف گروهی چت اتاق‌ها"
      avatarType={2}
      dismissible={!form.isDeleting}
    >
      <BulkDeleteForm {...form} />
    </AppDialog>
  );
}

function BulkDeleteForm(props: BulkDeleteFormProps) {
  const { rooms, isDeleting, onDeletingChange, reload, onClose } = props;
  // Kept as typed text, so the field may be empty or invalid for a moment while it is edited.
  const [text, setText] = useState('3');
  const [error, setError] = useState<string | null>(null);
  const threshold = readWholeNumber(text);
  // Strictly fewer: a threshold of 3 with rooms of 1, 2 and 3 messages counts two rooms. An
  // invalid entry counts none, which also disables the confirm button.
  const count = threshold === null ? 0 : rooms.filter(({ messageCount }) => messageCount < threshold).length;

  const deleteChats = async () => {
    // Repeats the conditions of the disabled button, and narrows threshold to a number for the
    // request.
    if (threshold === null || count === 0 || isDeleting) return;
    onDeletingChange(true);
    setError(null);
    try {
      const { deletedMessageCount, deletedRoomCount } = await postAdminRoomChatsBulkDelete(
        readSessionToken(),
        threshold,
      );
      // Awaited before closing, so the dialog stays busy until the reload has settled.
      await reload();
      onClose();
      if (deletedRoomCount > 0) {
        const [messages, chats] = [deletedMessageCount, deletedRoomCount].map(formatNumber);
        showToast(`${messages} پیام از چت ${chats} اتاق حذف شد.`, 'success');
      } else showToast('چت اتاقی برای حذف پیدا نشد.', 'info');
    } catch (failure) {
      setError(messageOf(failure, 'حذف گروهی چت اتاق‌ها ناموفق بود.'));
    }
    // Reached after success and failure alike, because the catch does not rethrow. Without it the
    // dialog and the parent's buttons would stay locked.
    onDeletingChange(false);
  };

  return (
    <div className="flex flex-col gap-3">
      <TextField
        dir="ltr"
        inputMode="numeric"
        label="حذف چت اتاق‌هایی با تعداد پیام کمتر از"
        value={text}
        disabled={isDeleting}
        error={threshold === null && 'یک عدد صحیح مثبت وارد کنید.'}
        onChange={(event) => {
          // A new threshold makes the last failure outdated, so its notice goes away with the
          // edit.
          setText(event.target.value);
          setError(null);
        }}
      />
      {threshold !== null && (
        <>
          <p aria-live="polite" className="font-bold">
            طبق آخرین بارگذاری، چت {formatNumber(count)} اتاق مشمول حذف است.
          </p>
          <p className="text-sm text-ink/70">با تأیید، همهٔ پیام‌های اتاق‌های مشمول پاک می‌شوند.</p>
        </>
      )}
      {error && <ErrorNotice text={error} />}
      <div className="flex gap-2">
        <Button3D text="انصراف" height="40px" className="flex-1" disabled={isDeleting} onClick={onClose} />
        <Button3D
          text={isDeleting ? 'در حال حذف...' : 'تأیید حذف'}
          color="red"
          height="40px"
          className="flex-1"
          disabled={isDeleting || count === 0}
          onClick={deleteChats}
        />
      </div>
    </div>
  );
}
