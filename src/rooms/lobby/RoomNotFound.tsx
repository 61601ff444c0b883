import { useEffect } from 'react';
import { useStore } from 'zustand';
import { translateServerMessage } from '#core/messages/translateServerMessage.ts';
import { markPendingRoomLeave } from '#core/pendingRoomLeave.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { isRoomShown } from '../visit/roomVisit.ts';
import type { LobbyPage } from './lobbyPage.ts';

const returnMs = 1500;

/** Shown briefly when a room could not be loaded. */
export function RoomNotFound({ page }: { page: LobbyPage }) {
  const { goTo, roomId, store } = page;
  const error = useStore(store, (lobby) => lobby.error);
  const goHome = () => goTo('/games');

  useEffect(() => {
    markPendingRoomLeave(roomId);
    const timer = setTimeout(() => {
      // The user may have gone on already: this page stays mounted while the code of the next one loads.
      if (isRoomShown(roomId)) goTo('/games');
    }, returnMs);
    return () => clearTimeout(timer);
  }, [roomId, goTo]);

  return (
    <AppDialog open onClose={goHome} avatarType={3} title="اتاق یافت نشد">
      <p className="py-4 text-center leading-8 font-bold">
        {error === null ? 'This room could not be loaded.' : translateServerMessage(error)} در حال بازگشت به
        صفحه بازی‌ها...
      </p>
      <Button3D text="بازگشتن" color="blue" width="100%" onClick={goHome} />
    </AppDialog>
  );
}
