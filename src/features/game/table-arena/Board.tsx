/*
 * Turns the match state into the table scene and the page elements around it. The table clock
 * gives the phase; the gun holder, the death view and the winner's seat are tracked beside it, and
 * together they decide when the player may use items or shoot and what is hidden. Projectors
 * inside the scene are linked to labels and panels outside it through shared elements and refs.
 * The overlays and the player's own panel are portalled into areas that the surrounding page
 * provides.
 */
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import type { BoardProps } from '#board-kit/boardProps.ts';
import { useMusicLoop } from '#board-kit/useMusicLoop.ts';
import { getGraphicsProfile } from '#core/settings/graphics.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { TableArenaSeat, TableArenaState } from '#rules/table-arena/state.ts';
import { getTableArenaEndDelayMs } from './endDelay.ts';
import type { TableArenaMoves } from './game.ts';
import { ItemUseNotice } from './ItemUseNotice.tsx';
import { OwnItemsProjector } from './OwnItemsProjector.tsx';
import { OwnPanel } from './OwnPanel.tsx';
import { type LabelAnchor, PlayerLabelProjector } from './PlayerLabelProjector.tsx';
import { PlayerLabels } from './PlayerLabels.tsx';
import { deathFadeMs, useDeathView } from './scene/deathView.ts';
import { TableArenaView } from './scene/TableArenaView.tsx';
import { ambientGain, ambientUrl, playTableArenaSound, useTableArenaSounds } from './sounds.ts';
import { RoundBadge, TableOverlays } from './TableOverlays.tsx';
import { pickupEndOf, useTableMoment } from './tableClock.ts';

export { unlockTableArenaAudio as unlockAudio } from './sounds.ts';

/** Whose character holds the gun on this phone; it follows the animations. */
function useGunHolder(isGunOnTable: boolean, players: TableArenaState['players']) {
  // The same id is kept twice: the ref can be read at once by callbacks between two renders, while
  // the state makes the board render again. Both are written only through hold, so they stay in
  // step.
  const holder = useRef<UserId | null>(null);
  const [holderId, setHolderId] = useState<UserId | null>(null);
  const hold = useCallback((playerId: UserId | null) => {
    holder.current = playerId;
    setHolderId(playerId);
  }, []);
  const grabGun = useCallback(
    (playerId: UserId, withSound: boolean) => {
      // A repeated grab by the same player changes nothing, so the pickup sound is not played
      // twice.
      if (holder.current === playerId) return;
      hold(playerId);
      if (withSound) playTableArenaSound('pickup');
    },
    [hold],
  );
  const releaseGun = useCallback(
    (playerId: UserId, withSound: boolean) => {
      // Only the present holder can let go. A late release by the previous player would otherwise
      // take the gun from the one who has just grabbed it.
      if (holder.current !== playerId) return;
      hold(null);
      if (withSound) playTableArenaSound('place');
    },
    [hold],
  );
  // False when the gun lies on the table, when nobody holds it, and when the holder is no longer
  // among the players.
  const isHeld = !isGunOnTable && players.some(({ id }) => id === holderId);
  // Clears a holder left over from an earlier moment, without the sound of putting the gun down.
  // Afterwards holderId is null, so the effect does not repeat itself.
  useEffect(() => {
    if (holderId !== null && !isHeld) hold(null);
  }, [holderId, isHeld, hold]);
  return { holder, holderId, grabGun, releaseGun };
}

/** The winner's seat, once the last shot has been shown. */
function useWinnerSeat(state: TableArenaState): TableArenaSeat | null {
  const winner = state.players.find(({ id }) => id === state.matchWinnerUserId);
  // Null until the match is finished, and also when it ends without a winner among the players.
  const seat = state.status === 'finished' && winner ? winner.seat : null;
  const delayMs = getTableArenaEndDelayMs(state);
  const [shown, setShown] = useState<TableArenaSeat | null>(null);
  // Only showing the seat is delayed; without a seat it is cleared at once. A change of seat or
  // delay cancels the running timer and starts a new one.
  useEffect(() => {
    if (!seat) return setShown(null);
    const timer = setTimeout(() => setShown(seat), delayMs);
    return () => clearTimeout(timer);
  }, [seat, delayMs]);
  return shown;
}

export function Board(props: BoardProps<TableArenaState, TableArenaMoves>) {
  const { actionHost, currentUserId, inputEnabled, nameByPlayerId, paused, playArea } = props;
  const { quality, sendMove, state } = props;
  const { currentTurnUserId, gunPickedUp, lastShot, pendingSkipPlayerIds, players, startingLives, status } =
    state;
  const moment = useTableMoment(state);
  const { phase, peekEndsAt } = moment;
  const user = players.find(({ id }) => id === currentUserId);
  const deathView = useDeathView(user, lastShot);
  const winnerSeat = useWinnerSeat(state);
  // For the holder, the gun counts as lying on the table only during the load reveal.
  const { grabGun, holder, holderId, releaseGun } = useGunHolder(phase === 'loadReveal', players);

  // The test of user?.isAlive also proves to TypeScript that user exists, which canShoot relies on
  // when it reads user.id.
  const isOnTurn =
    inputEnabled &&
    status === 'playing' &&
    user?.isAlive === true &&
    user.id === currentTurnUserId &&
    deathView.mode === 'none';
  // Items come before the gun. Both the match state and the animated holder must agree that nobody
  // has taken it, since they can change at different moments, and no peek may be in progress.
  const canUseItems =
    isOnTurn && peekEndsAt === 0 && !gunPickedUp && holderId === null && moment.isPickupOpen;
  // The state saying that the gun is picked up is not enough: the player's own character must hold
  // it on this phone, so a shot cannot start before the animation has handed it over.
  const canShoot =
    isOnTurn &&
    moment.hasTurnStarted &&
    gunPickedUp &&
    moment.hasPickupEnded &&
    holderId === user.id &&
    phase !== 'loadReveal';

  useTableArenaSounds(state, phase);
  useMusicLoop(ambientUrl, ambientGain, status === 'playing' && !paused);

  /** The play area without the players' badges. */
  const [freeArea, setFreeArea] = useState<HTMLElement | null>(null);
  // Elements are kept in state, not in refs, because the components that receive them must render
  // again once the portals have attached them.
  const [panel, setPanel] = useState<HTMLElement | null>(null);
  // One map for the life of the board, given to both PlayerLabels and PlayerLabelProjector;
  // changing it causes no render.
  const labels = useRef(new Map<string, HTMLElement>());
  const isLoadShown = phase === 'loadReveal';
  // At the end the camera is so near to the winner that a name would cover his face.
  const hidesLabels = isLoadShown || deathView.mode === 'follow' || winnerSeat !== null;
  const others = players.filter(({ id }) => id !== currentUserId);
  // Memoised so that the projector keeps the same array until one of the inputs changes. A dead
  // player is marked neither as skipped nor as a target, even if his id is still in the pending
  // skips.
  const anchors = useMemo<LabelAnchor[]>(
    () =>
      players
        .filter(({ id }) => id !== currentUserId)
        .map(({ id, isAlive, seat }) => ({
          playerId: id,
          seat,
          isHidden: hidesLabels,
          isSkipped: isAlive && pendingSkipPlayerIds.includes(id),
          isTarget: canShoot && isAlive,
        })),
    [players, currentUserId, hidesLabels, canShoot, pendingSkipPlayerIds],
  );
  const shoot = (targetUserId: UserId) => sendMove('table_arena:shoot', targetUserId);
  // True only when user exists, so the panel below can read its lives and items without another
  // check.
  const showsOwnPanel = user?.isAlive && !isLoadShown && !winnerSeat && deathView.mode === 'none';
  // The winner's seat lifts the black, so a player who has died still sees the ending. Darkening
  // takes deathFadeMs, clearing 900 ms.
  const isBlack = deathView.isBlack && !winnerSeat;

  return (
    <div className="table-arena-board relative size-full touch-none select-none overflow-hidden bg-[#010104]">
      <TableArenaView
        state={state}
        currentUserId={currentUserId}
        quality={quality}
        phase={phase}
        peekEndsAt={peekEndsAt}
        pickupEndsAt={pickupEndOf(state)}
        deathView={deathView.mode}
        winnerSeat={winnerSeat}
        canUseItems={canUseItems}
        holderId={holderId}
        holder={holder}
        grabGun={grabGun}
        releaseGun={releaseGun}
        onPickUpGun={() => inputEnabled && sendMove('table_arena:pickup')}
        onUseItem={(itemId) => sendMove('table_arena:use_item', itemId)}
      >
        <PlayerLabelProjector anchors={anchors} labels={labels} area={freeArea} />
        {user && panel && <OwnItemsProjector seat={user.seat} count={user.items.length} panel={panel} />}
      </TableArenaView>
      <div
        className="pointer-events-none absolute inset-0 bg-black"
        style={{
          opacity: isBlack ? 1 : 0,
          transition: isBlack ? `opacity ${deathFadeMs}ms linear` : 'opacity 900ms ease-out',
        }}
      />
      <div className="pointer-events-none absolute inset-0 overflow-hidden">
        <PlayerLabels
          players={others}
          startingLives={startingLives}
          nameByPlayerId={nameByPlayerId}
          canShoot={canShoot}
          onShoot={shoot}
          isBlurred={getGraphicsProfile(quality).backdropBlur}
          labels={labels}
        />
      </div>
      <RoundBadge round={state.currentRound} />
      {playArea &&
        createPortal(
          <div ref={setFreeArea} className="relative min-h-0 flex-1">
            <TableOverlays
              state={state}
              isLoadShown={isLoadShown}
              showsExtraShots={deathView.mode === 'none'}
            />
          </div>,
          playArea,
        )}
      {actionHost &&
        createPortal(
          <div ref={setPanel} className="flex flex-col items-center gap-2 pb-2 will-change-transform">
            <ItemUseNotice
              lastItemUse={state.lastItemUse}
              viewerId={currentUserId}
              nameByPlayerId={nameByPlayerId}
              isPeekTold={moment.isPeekTold}
            />
            {showsOwnPanel && (
              <OwnPanel
                lives={user.lives}
                startingLives={startingLives}
                isSkipped={pendingSkipPlayerIds.includes(user.id)}
                hint={canUseItems ? (user.items.length > 0 ? 'items' : 'gun') : null}
                onShoot={canShoot ? () => shoot(user.id) : null}
              />
            )}
          </div>,
          actionHost,
        )}
    </div>
  );
}
