/*
 * Draws a match from two sources: the page's own store, which holds the room, the loading gate and
 * the result, and the shared stores with the running game and its confirmed state. From these it
 * derives a few flags (tool, paused, gate shown, covered by a dialog) that decide which parts
 * appear and whether the board takes input. The stage gets the derived state, while moves, cancel
 * votes and sync requests go out through the page object. Dialogs, chat and settings keep their
 * open state here, beside the board, so that opening one does not unmount it.
 */
import { useMemo, useRef, useState, useSyncExternalStore } from 'react';
import { useStore } from 'zustand';
import type { TutorialHandle } from '#board-kit/boardProps.ts';
import { developerOptionsStore } from '#board-kit/developerOptions.ts';
import { GameFlashOverlay, resultBannerDurationMs } from '#board-kit/GameFlashOverlay.tsx';
import { boardLoadStore, isBoardReady } from '#board-kit/loading/boardLoadStore.ts';
import { RoundOverlay } from '#board-kit/RoundOverlay.tsx';
import { activeGameStore } from '#core/match/activeGameStore.ts';
import { matchSyncStore } from '#core/match/matchSyncStore.ts';
import { sessionStore } from '#core/session/store.ts';
import { graphicsQualityLongLabels } from '#core/settings/graphics.ts';
import { settingsStore } from '#core/settings/store.ts';
import { findGame } from '#features/game/games.ts';
import { displayNameOf } from '#people/names.ts';
import { getGameDefinition } from '#rules/catalogue.ts';
import { getDevPausedAt } from '#rules/sharedRules.ts';
import { RoomChatPanel } from '#social/room/RoomChatPanel.tsx';
import { hasOpenModal, subscribeModals } from '#ui/dialogs/modalStack.ts';
import { SettingsSheet } from '#ui/settings/SettingsSheet.tsx';
import { GameDeveloperPanel } from '../DeveloperPanels.tsx';
import type { RoomVisit } from '../visit/roomVisit.ts';
import { useFloatingMessages } from '../visit/useFloatingMessages.ts';
import { useRoomAudio } from '../visit/useRoomAudio.ts';
import { useRoomVoice } from '../visit/useRoomVoice.ts';
import { resultBanners } from './ending/matchBanners.ts';
import { GameCrashBoundary } from './GameCrashBoundary.tsx';
import { LoadingGateOverlay } from './loading/LoadingGateOverlay.tsx';
import { isHeavyGame, useLoadingGate } from './loading/useLoadingGate.ts';
import { MatchStage } from './MatchStage.tsx';
import { sendMove, toggleCancelVote } from './matchCommands.ts';
import { requestSync } from './matchPage.ts';
import { LeaveDialog } from './menu/LeaveDialog.tsx';
import { MatchHeader } from './menu/MatchHeader.tsx';
import { continuesAfterLeave, gameMenuItems } from './menu/matchMenu.ts';
import { useBackStep } from './menu/useBackStep.ts';
import { useLeaveDialog } from './menu/useLeaveDialog.ts';
import { hasPlayersArray } from './playersArray.ts';
import { useMatchPage } from './useMatchPage.ts';
import { useSteadyHeight } from './useSteadyHeight.ts';
import { useTouchesEndBelow } from './useTouchesEndBelow.ts';
import './match.css';

/** A room's match: the board, everything around it and its dialogs. */
export function MatchScreen({ visit }: { visit: RoomVisit }) {
  const { roomId, token, userId } = visit;
  const page = useMatchPage(visit);
  // The outcome stays null until the match's ending shows its banner, and cancelling that ending
  // sets it back to null.
  const { room, gate, isGateFromServer, outcome, leftGame } = useStore(page.store);
  const activeGame = useStore(activeGameStore, (match) => match.activeGame);
  // The shared store may hold a match of another room, which must not be drawn here. The page's
  // leftGame is taken in that case.
  const game = activeGame?.roomId === roomId ? activeGame : leftGame;
  // A confirmed state of another match counts as null, so that its pause cannot freeze this one.
  const confirmedState = useStore(matchSyncStore, (match) =>
    match.matchId === game?.matchId ? match.confirmedState : null,
  );
  const isAdmin = useStore(sessionStore, ({ user }) => user?.role === 'admin');
  const quality = useStore(settingsStore, ({ graphicsQuality }) => graphicsQuality);
  const isReady = useStore(boardLoadStore, isBoardReady);
  // One flag for four effects: while the gate is shown the match counts as not started, input is
  // off, the overlay may be drawn and the developer pause is disabled.
  const isGateShown = useLoadingGate(page, game);
  useRoomVoice(room);
  const leaving = useLeaveDialog(page);
  // The modal stack lives outside React, so it is subscribed to. Whatever dialog is on it turns
  // the board's input off, also one that this screen did not open.
  const isCovered = useSyncExternalStore(subscribeModals, hasOpenModal);
  const floating = useFloatingMessages();
  const [isChatOpen, setIsChatOpen] = useState(false);
  const screen = useSteadyHeight(isChatOpen);
  // The element around the stage has the class "contents" and so no box of its own: it serves as a
  // handle for the touch hook and leaves the layout to its children.
  const stage = useRef<HTMLDivElement>(null);
  useTouchesEndBelow(isCovered, stage);
  const [isSettingsOpen, setIsSettingsOpen] = useState(false);
  const tutorial = useRef<TutorialHandle>(null);
  const { isDeveloperPanelOpen, setIsDeveloperPanelOpen } = useStore(developerOptionsStore);
  const [showsBotChatDebug, setShowsBotChatDebug] = useState(false);

  const gameState = game?.state;
  // A state without a players array becomes null, and the stage then shows the waiting card
  // instead of a board. The memo repeats the check only when the state object changes, not when
  // the chat opens, for example.
  const state = useMemo(() => (gameState && hasPlayersArray(gameState) ? gameState : null), [gameState]);
  // The room's slug serves until a game is there, so audio, menu and chat need not wait for the
  // first state. It is undefined while neither is known.
  const gameSlug = game?.gameSlug ?? room?.game.slug;
  useRoomAudio(gameSlug);
  const definition = gameSlug === undefined ? undefined : getGameDefinition(gameSlug);
  const isTool = definition?.type === 'tool';
  const goesOnAfterLeave = continuesAfterLeave(gameSlug);
  // The confirmed state wins over the one on screen; the latter counts only while nothing is
  // confirmed for this match.
  const isPaused = getDevPausedAt(confirmedState ?? gameState) !== null;
  // The quality label waits for the board to be ready and is left out for tools and for games that
  // are not heavy.
  const showsQuality = !isTool && isReady && isHeavyGame(gameSlug);
  // Falsy without a drawable state or when the game defines no next round, and then no round
  // overlay is drawn.
  const nextRound = state && findGame(state.game)?.nextRound?.(state);
  // Empty until the room is known: no vote counts as cast then, and the gate gets no names.
  const members = room?.players ?? [];

  useBackStep(() => {
    // The shell closes the topmost dialog.
    if (hasOpenModal() || !goesOnAfterLeave) return false;
    // True is returned only after the dialog has been opened here. With a modal already open, or a
    // game that does not continue after leaving, the handler changes nothing and returns false.
    leaving.open('leave');
    return true;
  });

  const menuItems = gameMenuItems(
    {
      playedSlug: state?.game,
      isTool,
      continuesAfterLeave: goesOnAfterLeave,
      hasVotedCancel: members.some((member) => member.userUuid === userId && member.cancelRequested),
      isAdmin,
    },
    {
      // The ref is read at the click, not at render, as the tutorial mounts only with the board's
      // code. Until then, or for a game without a tutorial, the click does nothing.
      openTutorial: () => tutorial.current?.open(),
      sendMove: (type) => sendMove(page, type),
      openSettings: () => setIsSettingsOpen(true),
      toggleCancelVote: () => toggleCancelVote(page),
      openLeaveDialog: leaving.open,
    },
  );

  // The stage is drawn under the gate too, so the board can load while the gate still covers it.
  // The gate needs both its record and the flag, and has a crash boundary of its own, reset by
  // match id. For a paused chess match, for example, the status mark goes away, the pause notice
  // covers the screen and input is off, but the board stays mounted.
  return (
    <section ref={screen} className="match-screen">
      {nextRound && <RoundOverlay {...nextRound} />}
      <MatchHeader
        title={room?.game.name ?? definition?.name ?? 'Game'}
        status={isTool || isPaused || findGame(gameSlug)?.hidesRunningMark ? null : 'بازی در حال اجرا'}
        qualityLabel={showsQuality ? graphicsQualityLongLabels[quality] : null}
        menuLabel={isTool ? 'منوی ابزار' : 'منوی بازی'}
        menuItems={menuItems}
      />
      <div ref={stage} className="contents">
        <MatchStage
          page={page}
          room={room}
          matchId={game?.matchId}
          state={state}
          matchStarted={!isGateShown}
          // The page's own placeholder may be left from before a reload, while the match has begun.
          isMatchWaiting={isGateShown && isGateFromServer}
          paused={isPaused}
          inputEnabled={!isPaused && !isGateShown && !isCovered}
          resultShown={outcome !== null}
          floatingMessages={floating.messages}
          tutorialRef={tutorial}
        />
      </div>
      {!isTool && <div className="match-header-shade" />}
      {gameSlug !== undefined && !isTool && (
        <RoomChatPanel visitor={visit} onNewMessage={floating.show} onOpenChange={setIsChatOpen} />
      )}
      {isPaused && (
        <p
          role="status"
          dir="rtl"
          className="absolute inset-0 z-10 grid place-items-center bg-night/60 font-display text-2xl text-white"
        >
          بازی متوقف است
        </p>
      )}
      {gate && isGateShown && (
        <GameCrashBoundary label="loading-gate" resetKey={gate.matchId}>
          <LoadingGateOverlay
            gate={gate}
            currentUserId={userId}
            nameByUserId={new Map(members.map((member) => [member.userUuid, displayNameOf(member)]))}
            onDeadlineReached={() => requestSync(page, gate.matchId)}
          />
        </GameCrashBoundary>
      )}
      {outcome && (
        <GameFlashOverlay {...resultBanners[outcome]} durationMs={resultBannerDurationMs} className="z-50" />
      )}
      <GameDeveloperPanel
        gameSlug={gameSlug}
        roomId={roomId}
        matchId={game?.matchId}
        token={token}
        gamePaused={isPaused}
        pauseDisabled={isGateShown || game?.loadingGate === true}
        showGamePause={!isTool}
        panelOpen={isDeveloperPanelOpen}
        onClosePanel={() => setIsDeveloperPanelOpen(false)}
        showBotChatDebug={showsBotChatDebug}
        onShowBotChatDebugChange={setShowsBotChatDebug}
      />
      <SettingsSheet open={isSettingsOpen} onClose={() => setIsSettingsOpen(false)} />
      <LeaveDialog
        open={leaving.isOpen}
        mode={leaving.mode}
        gameSlug={game?.gameSlug}
        isLeaving={leaving.isLeaving}
        onClose={leaving.close}
        onConfirm={leaving.confirm}
      />
    </section>
  );
}
