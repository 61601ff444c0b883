/*
 * Lists the rooms of the game named in the route and lets the user join one or create another. The
 * list is polled while the user is signed in and the app is not paused. A press on a row is
 * checked in stages: closed rooms give a toast, rooms with a reported player ask first, and the
 * rest are joined directly. Failures appear as a toast, and also as a panel with a retry when
 * there is no list to show.
 */
import { useQuery } from '@tanstack/react-query';
import { useEffect, useRef, useState } from 'react';
import { useParams } from 'react-router';
import { useStore } from 'zustand';
import { isAppPaused } from '#core/appPause.ts';
import { appTutorialStore } from '#core/appTutorial/store.ts';
import { useNeedsAppTutorial, useTutorialTarget } from '#core/appTutorial/useTutorialTarget.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { getGameRooms } from '#core/rest/rooms.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { readSessionToken, sessionStore } from '#core/session/store.ts';
import { useAppPaused } from '#core/useAppPaused.ts';
import type { RoomListItem } from '#rules/records/room.ts';
import { compareRoomsForList } from '#rules/sharedRules.ts';
import { ArenaHeader } from '#shop/home/ArenaHeader.tsx';
import { useAllGames } from '#shop/useAllGames.ts';
import { playClickSound } from '#ui/buttons/clickSound.ts';
import { FloatingActionButton } from '#ui/buttons/FloatingActionButton.tsx';
import { DialogPanel } from '#ui/dialogs/DialogPanel.tsx';
import { ListFailure } from '#ui/panels/ListNote.tsx';
import { BlockedPlayerDialog } from './BlockedPlayerDialog.tsx';
import { RoomRow } from './list/RoomRow.tsx';
import { RoomsHeader } from './list/RoomsHeader.tsx';
import { canEnter, closedReason } from './list/roomRows.ts';
import { useEnterRoom } from './list/useEnterRoom.ts';

/**
 * Pause between polls, in milliseconds.
 */
const roomsPollMs = 3000;

export function GameRoomsPage() {
  const { gameId = '' } = useParams();
  const isSignedIn = useIsSignedIn();
  const castleLevel = useStore(sessionStore, ({ user }) => user?.castleLevel ?? 1);
  const isPaused = useAppPaused();
  // Also stops the polling, because a disabled query ignores its refetch interval.
  const enabled = isSignedIn && !isPaused;
  const games = useAllGames(enabled);
  const rooms = useQuery({
    queryKey: ['rooms', gameId],
    // The token is read at each poll, so a renewed one is picked up without changing the query
    // key.
    queryFn: () => getGameRooms(gameId, readSessionToken()),
    enabled: enabled && gameId !== '',
    refetchInterval: roomsPollMs,
  });
  const { create, isCreating, join, isJoining } = useEnterRoom(gameId);
  // Room awaiting confirmation in the dialog; null keeps it closed.
  const [askedRoomId, setAskedRoomId] = useState<string | null>(null);

  const needsTutorial = useNeedsAppTutorial();
  const roomsPhase = useStore(appTutorialStore, (tutorial) => tutorial.roomsPhase);
  // The tutorial points at one element at a time: the list in one phase, the plus button in the
  // next.
  const listTarget = useTutorialTarget(needsTutorial && roomsPhase === 'list');
  const plusTarget = useTutorialTarget(needsTutorial && roomsPhase === 'plus');

  // One message for both queries, with the rooms' error taking precedence.
  const failure = (rooms.error ?? games.error)?.message;
  // Requires both queries to succeed, so a failure of one is not forgotten because the other went
  // well.
  const isWell = rooms.isSuccess && games.isSuccess;
  /** Shows the toast for the same failure once, although polling continues. */
  const toldFailure = useRef<string>(undefined);
  // A query without data drops its error when it fetches again, so the same message vanishes and
  // returns with each failing poll and the effect reruns. The ref suppresses the repeats. Once
  // both queries succeed it is reset, and a later failure with the same text is shown again.
  useEffect(() => {
    if (isWell) toldFailure.current = undefined;
    if (!failure || failure === toldFailure.current || isAppPaused()) return;
    toldFailure.current = failure;
    showToast(failure);
  }, [failure, isWell]);

  // Sorted as a copy, because `sort` works in place and the array belongs to the query cache. It
  // stays undefined until the first answer, which keeps "not loaded" apart from "no rooms".
  const shownRooms = rooms.data && [...rooms.data.rooms].sort(compareRoomsForList);
  const press = (room: RoomListItem) => {
    playClickSound();
    // The order matters: a room that cannot be entered gives its reason at once, without first
    // asking about the reported player.
    if (!canEnter(room)) showToast(closedReason(room));
    else if (room.hasReportedPlayer) setAskedRoomId(room.id);
    else join(room.id);
  };

  // After a failed poll the last loaded rooms stay listed; the failure panel needs an error and no
  // data. Rows are disabled during a join, which prevents joining a second room meanwhile.
  return (
    <>
      <ArenaHeader level={castleLevel} celebrationMode hideLogo />
      <RoomsHeader
        game={games.data?.find((game) => game.id === gameId)}
        isGameLoading={games.isPending}
        roomCount={shownRooms?.length}
        capacity={rooms.data?.capacity ?? null}
      />
      <div
        ref={listTarget}
        dir="rtl"
        className="min-h-0 flex-1 overflow-y-auto overscroll-contain px-4 pt-4 pb-24 text-white [scrollbar-width:none]"
      >
        {rooms.isPending && (
          <p dir="auto" className="py-10 text-center font-bold">
            Loading rooms...
          </p>
        )}
        {rooms.error && !rooms.data && (
          <ListFailure
            title="بارگذاری اتاق‌ها ناموفق بود."
            message={rooms.error.message}
            onRetry={() => void rooms.refetch()}
          />
        )}
        {shownRooms?.length === 0 && (
          <DialogPanel
            avatarType={1}
            className="is-on-page max-w-sm!"
            heading={<h2 className="dialog-title">هنوز اتاقی وجود ندارد</h2>}
          >
            <p className="py-1 text-center leading-7 font-bold">برای ساخت اتاق جدید روی دکمه + بزنید.</p>
          </DialogPanel>
        )}
        <ul className="mx-auto flex max-w-[32rem] flex-col gap-2.5">
          {shownRooms?.map((room) => (
            <li key={room.id}>
              <RoomRow room={room} disabled={isJoining} onPress={() => press(room)} />
            </li>
          ))}
        </ul>
      </div>
      <FloatingActionButton
        ref={plusTarget}
        aria-label="Create room"
        disabled={!gameId || !isSignedIn}
        isLoading={isCreating}
        onClick={() => {
          playClickSound();
          create();
        }}
      />
      <BlockedPlayerDialog
        open={askedRoomId !== null}
        onRefuse={() => setAskedRoomId(null)}
        onEnter={() => {
          // Closes the dialog before joining. `askedRoomId` on the next line still holds the id,
          // because the setter affects the next render and not this closure.
          setAskedRoomId(null);
          if (askedRoomId) join(askedRoomId);
        }}
      />
    </>
  );
}
