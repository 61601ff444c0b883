/*
 * Shows the one or two controls that lead from the lobby into a match, chosen by the room's
 * status, by whether the user owns the room and by how far the game's download has come. While the
 * room waits, the owner gets a start button and the other players a ready button; neither can be
 * pressed until the download is ready. Once the room is in a game with an active match, a button
 * leads back into it. The start button also takes part in the app tutorial: it offers itself as
 * the target and lends the tutorial its action.
 */
import { useEffect } from 'react';
import { useStore } from 'zustand';
import { appTutorialStore } from '#core/appTutorial/store.ts';
import { useNeedsAppTutorial, useTutorialTarget } from '#core/appTutorial/useTutorialTarget.ts';
import { isTool } from '#rules/catalogue.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { GlossProgressBar } from '#ui/panels/GlossProgressBar.tsx';
import { LobbyTutorial } from './LobbyTutorial.tsx';
import { setReady, startGame, withdrawReady } from './lobbyCommands.ts';
import { goToGamePage, type LobbyPage, syncActiveGameFromRoom } from './lobbyPage.ts';
import { startHint } from './startHint.ts';
import type { GameAssetDownload } from './useGameAssetDownload.ts';

interface LobbyActionsProps {
  page: LobbyPage;
  room: RoomRecord;
  download: GameAssetDownload;
}

/** Buttons that lead into a match: load the game, get ready, start, return. */
export function LobbyActions({ page, room, download }: LobbyActionsProps) {
  const { status, activeMatch } = room;
  const isOwner = room.ownerId === page.userId;
  // Undefined when the user is not among the players, which is different from false: undefined
  // hides the ready button, false shows it in its green form.
  const isReady = room.players.find((player) => player.userUuid === page.userId)?.isReady;
  const isWaiting = status === 'waiting';
  // While the user is leaving, the rejoin button turns invisible but keeps its space, so the
  // layout does not jump.
  const isLeaving = useStore(page.store, (lobby) => lobby.isLeaving);

  // After a reload the server still has the user as ready, but the game has to be loaded again first.
  const isReadyTooEarly = isWaiting && !isOwner && isReady === true && !download.isReady;
  // Depends on the combined flag and not on the room, so a room update that leaves the flag true
  // does not send the withdrawal again.
  useEffect(() => {
    if (isReadyTooEarly) withdrawReady(page);
  }, [page, isReadyTooEarly]);

  return (
    <div className="flex flex-col items-center gap-2 px-4 text-center font-bold">
      {isWaiting && download.needsReload && <ReloadNotice />}
      {isWaiting && !download.isReady && !download.needsReload && (
        <div className="w-full rounded-2xl bg-night/70 pt-1 pb-2.5">
          <GlossProgressBar
            value={download.progress}
            label={
              <bdi dir="rtl">
                دانلود فایل‌های بازی <bdi>{download.progress}%</bdi>
              </bdi>
            }
            labelClassName="text-sm!"
          />
          <p className="text-sm">تا اتمام دانلود نمی‌توانید آماده شوید</p>
        </div>
      )}
      {isOwner && isWaiting && <StartButton page={page} room={room} download={download} />}
      {!isOwner && isReady !== undefined && status !== 'in_game' && (
        <>
          <Button3D
            text={isReady ? 'نه! منصرف شدم' : 'من آماده‌ام!'}
            color={isReady ? 'black' : 'green'}
            width="100%"
            disabled={!download.isReady}
            onClick={() => setReady(page, !isReady)}
          />
          {!download.isReady && !download.needsReload && (
            <Hint text="بعد از اتمام دانلود می‌توانید آماده شوید" />
          )}
        </>
      )}
      {status === 'in_game' && activeMatch && (
        <Button3D
          text="Rejoin game"
          color="green"
          width="70%"
          // When a match begins, it appears for a moment below the finger that has started it.
          className={joinClasses('animate-[untouchable_400ms]', isLeaving && 'invisible')}
          onClick={() => {
            syncActiveGameFromRoom(page, room);
            goToGamePage(page, { replace: false });
          }}
        />
      )}
    </div>
  );
}

/**
 * Takes the place of the progress bar when the download needs a reload. The hints about waiting
 * for the download are hidden then too, as waiting would not help.
 */
const ReloadNotice = () => (
  <div role="alert" className="grid w-full justify-items-center gap-2 rounded-2xl bg-night/70 px-4 py-3">
    <p className="text-balance">دانلود فایل‌های بازی ناموفق بود. لطفاً صفحه را رفرش کنید.</p>
    <Button3D text="رفرش" color="green" width="60%" onClick={() => location.reload()} />
  </div>
);

interface StartButtonProps {
  page: LobbyPage;
  room: RoomRecord;
  download: GameAssetDownload;
}

/**
 * The owner's start button. Pressing it needs the room's own canStart, the loaded assets and no
 * start already under way; the hint below comes from startHint.
 */
function StartButton({ page, room, download }: StartButtonProps) {
  const areAssetsReady = download.isReady;
  const isStarting = useStore(page.store, (lobby) => lobby.isStarting);
  const hint = startHint(room, areAssetsReady);
  const canStart = room.canStart && areAssetsReady;
  // The hook stands first in the condition so that it runs on every render; after the && it would
  // be skipped for tools and break React's order of hooks.
  const isInTutorial = useNeedsAppTutorial() && !isTool(room.game.slug);
  // The tutorial points here only when a press would lead somewhere: with canStart true and two
  // players it does, with the owner alone it does not.
  const isPointedAt = isInTutorial && canStart && room.players.length > 1;
  const buttonTarget = useTutorialTarget(isPointedAt);
  // While the button is pointed at, the tutorial's highlight gets the same action as the button.
  // The cleanup takes it back when the button is no longer pointed at, the page changes or the
  // component unmounts, so that no action for an old page is left behind.
  useEffect(() => {
    if (!isPointedAt) return;
    const { setHighlightAction } = appTutorialStore.getState();
    setHighlightAction(() => startGame(page));
    return () => setHighlightAction(null);
  }, [page, isPointedAt]);

  return (
    <>
      <div ref={buttonTarget} className="w-[70%]">
        <Button3D
          text={isTool(room.game.slug) ? 'باز کردن ابزار' : 'Start game'}
          color="green"
          width="100%"
          disabled={!canStart || isStarting}
          onClick={() => startGame(page)}
        />
      </div>
      {isInTutorial && <LobbyTutorial page={page} room={room} areAssetsReady={areAssetsReady} />}
      {hint && !download.needsReload && <Hint text={hint} />}
    </>
  );
}

const Hint = ({ text }: { text: string }) => (
  <p className="rounded-full bg-night/70 px-4 py-1 text-sm">{text}</p>
);
