/*
 * Asks for rooms again and again while the dialog is open, and lets the user enter one of them.
 * The polling effect fills `rooms`, a row calls `join`, and its answer closes the dialog and opens
 * the room. Polling stops while the app is paused or there is no token, and starts afresh
 * afterwards. An empty answer looks the same as a search under way.
 */
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { showFailure } from '#core/messages/showFailure.ts';
import { getRoomsVipAccess, postRoomJoin } from '#core/rest/rooms.ts';
import { sessionStore } from '#core/session/store.ts';
import { useAppPaused } from '#core/useAppPaused.ts';
import type { VipRoomItem } from '#rules/records/staffRooms.ts';
import { playCastleUpgradeSound, preloadCastleUpgradeSound } from '#shop/castle/castleSound.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { useOpenRoom } from '../useOpenRoom.ts';
import { untilAnswered } from '../visit/untilAnswered.ts';
import { VipRoomRow } from './VipRoomRow.tsx';

/**
 * In milliseconds; the first request goes out at once, so this wait applies from the second on.
 */
const vipRoomsPollMs = 5000;

interface VipRoomsDialogProps {
  open: boolean;
  onClose: () => void;
}

/** Rooms with a free seat, including private ones, which Super VIP players may enter. */
export function VipRoomsDialog({ open, onClose }: VipRoomsDialogProps) {
  const token = useStore(sessionStore, (session) => session.token);
  const openRoom = useOpenRoom();
  const isPaused = useAppPaused();
  const [rooms, setRooms] = useState<VipRoomItem[]>([]);
  // One id for the whole dialog: while it is set, no other join starts and the dialog cannot be
  // dismissed.
  const [joiningId, setJoiningId] = useState<string | null>(null);

  // The cleanup runs on closing, so the next opening starts with the search and not with old
  // rooms.
  useEffect(() => {
    if (!open) return;
    preloadCastleUpgradeSound();
    return () => {
      setRooms([]);
      setJoiningId(null);
    };
  }, [open]);

  useEffect(() => {
    if (!open || !token || isPaused) return;
    // Turned off by the cleanup, so a late answer cannot refill the list or report a failure.
    let isCurrent = true;
    let hadRooms = false;
    const load = async () => {
      try {
        const answer = await getRoomsVipAccess(token);
        if (!isCurrent) return;
        // Plays only on the change from no rooms to some: answers with 0, 2, 3, 0 and 1 rooms play
        // it at the 2 and at the 1.
        if (answer.length > 0 && !hadRooms) playCastleUpgradeSound();
        hadRooms = answer.length > 0;
        setRooms(answer);
      } catch (error) {
        if (isCurrent) showFailure(error, 'خطا در دریافت لیست اتاق‌ها');
      }
    };
    void load();
    const poll = setInterval(load, vipRoomsPollMs);
    return () => {
      isCurrent = false;
      clearInterval(poll);
    };
  }, [open, token, isPaused]);

  async function join(roomId: string) {
    if (!token || joiningId) return;
    setJoiningId(roomId);
    try {
      const room = await untilAnswered(() => postRoomJoin(roomId, token));
      // Closing waits for the answer, so after a failure the dialog is still open for another try.
      onClose();
      openRoom(room);
    } catch (error) {
      showFailure(error, 'خطا در ورود به اتاق');
    } finally {
      setJoiningId(null);
    }
  }

  return (
    <AppDialog
      open={open}
      onClose={onClose}
      dismissible={joiningId === null}
      avatarType={5}
      title="دسترسی VIP"
      layer="upperDialog"
    >
      <div className="min-h-[200px]">
        {rooms.length === 0 ? (
          <div className="flex flex-col items-center gap-4 py-12">
            <span className="size-10 animate-spin rounded-full border-4 border-ink/15 border-t-[#2b86e8]" />
            <p className="font-bold text-ink/70">در حال جستجوی اتاق...</p>
          </div>
        ) : (
          <ul className="flex flex-col gap-2">
            {rooms.map((room) => (
              <VipRoomRow key={room.id} room={room} joiningId={joiningId} onJoin={() => join(room.id)} />
            ))}
          </ul>
        )}
      </div>
    </AppDialog>
  );
}
