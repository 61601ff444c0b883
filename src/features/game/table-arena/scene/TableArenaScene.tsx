/*
 * Derives from the game state what each part of the 3D table shows, and builds the scene from it.
 * The phase, the gun's holder and the last shot decide where the camera looks, towards whom the
 * gun lies and how much of the user's own body is drawn. The children share one mutable `parts`
 * object: TableGun writes the muzzle's pose there, ShotEffects reads it, and the camera rig finds
 * the gun, the items and the bones in it. `shotKey` identifies the last shot, and its change is
 * what starts the effects and the view of the user's shot at himself.
 */
import type { RootState } from '@react-three/fiber';
import { type RefObject, Suspense, useEffect, useRef, useState } from 'react';
import { type GraphicsQuality, getGraphicsProfile } from '#core/settings/graphics.ts';
import type { UserId } from '#rules/records/ids.ts';
import {
  type TableArenaPlayer,
  type TableArenaSeat,
  type TableArenaState,
  tableArenaSeats,
} from '#rules/table-arena/state.ts';
import { type TableArenaPhase, tableArenaSelfShotMs, tableArenaShotKey } from '#rules/table-arena/timing.ts';
import type { DeathViewMode } from './deathView.ts';
import { ArenaRoom, ArenaTable, EmptySeatMarker, SeatChair, surfaceHeight } from './Furniture.tsx';
import { TableArenaPostEffects } from './PostEffects.tsx';
import { SeatedCharacter } from './SeatedCharacter.tsx';
import { ShotEffects } from './ShotEffects.tsx';
import { createSceneParts } from './sceneParts.ts';
import type { SeatedTurn } from './seatedClips.ts';
import { relativeShotDirection, type ShotDirection, tableArenaSeatPositions } from './seats.ts';
import { TableArenaCameraRig } from './TableArenaCameraRig.tsx';
import { TableGun } from './TableGun.tsx';
import { SkipMarker, TableItems } from './TableItems.tsx';
import { TableLamp } from './TableLamp.tsx';

/** Times are in milliseconds of the game's clock, 0 when there is none. */
export interface TableArenaSceneProps {
  state: TableArenaState;
  currentUserId: UserId | null;
  quality: GraphicsQuality;
  phase: TableArenaPhase;
  /** End of the current player's look at the shell. */
  peekEndsAt: number;
  pickupEndsAt: number;
  deathView: DeathViewMode;
  /** The camera flies there; null until the last shot has been shown. */
  winnerSeat: TableArenaSeat | null;
  canUseItems: boolean;
  /** Player whose hand holds the gun; the reference is read in every frame and must change at once. */
  holderId: UserId | null;
  holder: RefObject<UserId | null>;
  /** Calls of the characters when the gun passes into or out of a hand. */
  grabGun: (playerId: UserId, withSound: boolean) => void;
  releaseGun: (playerId: UserId, withSound: boolean) => void;
  /** The user has touched the gun. */
  onPickUpGun: () => void;
  /** The user has touched one of his items. */
  onUseItem: (itemId: string) => void;
}

interface SceneProps extends TableArenaSceneProps {
  /** False when the scene was only rebuilt: then the shot of this moment has been shown. */
  isNew: boolean;
  /**
   * Owned by TableArenaView and filled by ShotEffects; it is null while those effects are not
   * mounted.
   */
  prepareEffects: RefObject<((frame: RootState) => boolean) | null>;
}

/** True while the camera shows the user's shot at himself. */
function useOwnSelfShot(isOwnSelfShot: boolean, shotKey: string | null): boolean {
  // Key of the shot being shown, not a plain flag, so that it can be compared with the newest
  // shot.
  const [shown, setShown] = useState<string | null>(null);
  // The shot present at mounting counts as seen, so a rebuilt scene does not show it again.
  const seen = useRef(shotKey);
  useEffect(() => {
    if (seen.current === shotKey) return;
    seen.current = shotKey;
    if (!isOwnSelfShot) return;
    setShown(shotKey);
    const timer = setTimeout(() => setShown(null), tableArenaSelfShotMs);
    return () => clearTimeout(timer);
  }, [isOwnSelfShot, shotKey]);
  // A newer shot cancels the timer that would have cleared `shown`. The comparison ends the old
  // view in that case, already in the render that brings the new key.
  return shown !== null && shown === shotKey;
}

/** The seat at which a player with the gun looks first: a neighbour only when nobody sits opposite. */
function findTarget(
  user: TableArenaPlayer,
  players: readonly TableArenaPlayer[],
): TableArenaSeat | undefined {
  // The dead are no targets; with nobody else alive the result is undefined.
  const rivals = players.filter(({ id, isAlive }) => isAlive && id !== user.id);
  const at = (direction: ShotDirection) =>
    rivals.find(({ seat }) => relativeShotDirection(user.seat, seat) === direction)?.seat;
  // With the opposite seat empty or its player dead, and neighbours on both sides, the right one
  // is chosen.
  return at('forward') ?? at('right') ?? at('left');
}

export function TableArenaScene(props: SceneProps) {
  const { state, currentUserId, quality, phase, peekEndsAt, deathView, winnerSeat, holderId } = props;
  const { players, currentTurnUserId, lastShot, status, gunPickedUp, pendingSkipPlayerIds } = state;
  const profile = getGraphicsProfile(quality);
  const { shadows, postFx } = profile;
  // Created once and kept for the life of the scene. Writes to it cause no render, which lets the
  // children exchange poses in every frame.
  const [parts] = useState(createSceneParts);

  const shotKey = tableArenaShotKey(lastShot, state.shellsRemaining);
  // Fixed at mounting and handed to the characters as the shot already shown. It is null only if a
  // new scene opens during `firing`, so that this shot still counts as unshown; later shots do not
  // change it.
  const [shownShot] = useState(props.isNew && phase === 'firing' ? null : shotKey);
  // The null check is part of this value, so code behind `isOwnShot` may read `lastShot` directly.
  const isOwnShot = lastShot !== null && lastShot.shooterUserId === currentUserId;
  const shootsHimself = useOwnSelfShot(isOwnShot && lastShot.targetUserId === currentUserId, shotKey);

  // Gives undefined for a missing id as well as for a player who is not at the table, which the
  // `??` chains below rely on.
  const seatOf = (id: UserId | null | undefined) => players.find((player) => player.id === id)?.seat;
  const user = players.find(({ id }) => id === currentUserId);
  const isPlaying = status === 'playing';
  const isOwnTurn = isPlaying && user?.isAlive === true && currentTurnUserId === user.id;
  const canPickUp = phase === 'ready' || phase === 'pickup';
  const isAlive = deathView === 'none';
  // The user's look down at the table while the gun waits for him; it ends as soon as any hand
  // holds the gun.
  const inspectsTable = isAlive && isOwnTurn && holderId === null && canPickUp;
  // After his own shot the look stays on the table during `dwell`, even though the turn may have
  // passed on. Both values feed the same camera prop.
  const laysGunBack = isAlive && user?.isAlive === true && isOwnShot && phase === 'dwell';
  const nextSeat = seatOf(currentTurnUserId);
  const lastSeat = seatOf(lastShot?.shooterUserId);
  // A held gun belongs to its holder's seat. Otherwise it turns to the player on turn only when it
  // can be picked up, and stays with the last shooter until then: if south has shot and east is
  // next, it points to south in `dwell` and to east in `ready`. The other seat is the fallback
  // when the preferred one is unknown.
  const restSeat = seatOf(holderId) ?? (canPickUp ? (nextSeat ?? lastSeat) : (lastSeat ?? nextSeat));

  // While a shot is fired the user watches the other side of it: his target if he shot, the
  // shooter if someone else did.
  const actor = isOwnShot ? lastShot.targetUserId : lastShot?.shooterUserId;
  // True for as long as the user's hand holds the gun, not only before the shot.
  const isAiming = user !== undefined && holderId === user.id;
  // Firing comes first, since the user may still hold the gun then and would otherwise look at the
  // default target instead of the one he shot.
  const watchedSeat =
    phase === 'firing' && lastShot ? seatOf(actor) : isAiming ? findTarget(user, players) : nextSeat;

  function turnOf(player: TableArenaPlayer): SeatedTurn {
    const isOnTurn = isPlaying && player.id === currentTurnUserId;
    // A seat only for the last shooter; for the others it is false or undefined, and their `shot`
    // becomes null.
    const target = lastShot?.shooterUserId === player.id && seatOf(lastShot.targetUserId);
    // `gunPickedUp` and `peekEndsAt` are single values for the whole table. They are passed on
    // only to the player on turn and to the one who used the last item; the others get false and
    // 0.
    return {
      isAlive: player.isAlive,
      isOnTurn,
      hasPickedUpGun: isOnTurn && gunPickedUp,
      canPickUpGun: canPickUp,
      pickupEndsAt: props.pickupEndsAt,
      peekEndsAt: state.lastItemUse?.playerId === player.id ? peekEndsAt : 0,
      shot:
        target && shotKey ? { key: shotKey, direction: relativeShotDirection(player.seat, target) } : null,
    };
  }
  // True while the camera sits in the user's own head. His chair and his skip marker are then left
  // out, as they would stand in the view.
  const seesArms = isAlive && !winnerSeat && !shootsHimself;
  // His own raised hands would cover the user's view; the board tells him in words.
  const skippedIds = pendingSkipPlayerIds.filter((id) => id !== currentUserId || !seesArms);
  function viewOf({ id }: TableArenaPlayer) {
    // The winner's view comes before the death views, because its camera looks from outside and a
    // user drawn as `none` would be missing.
    if (id !== currentUserId || winnerSeat) return 'whole';
    // The camera follows the user's own bones here, so his body is not drawn around it.
    if (deathView === 'follow') return 'none';
    return seesArms ? 'arms' : 'whole';
  }

  // Lamp, lights and camera rig stand outside Suspense and work while models load. The content
  // inside appears together once nothing in it is waiting any more.
  return (
    <>
      <color attach="background" args={['#010104']} />
      <fog attach="fog" args={deathView === 'overhead' ? ['#010104', 8, 20] : ['#010104', 5, 14]} />
      <ambientLight args={profile.boostFillLight ? ['#ffd6b0', 0.45] : ['#1a1410', 0.14]} />
      <TableLamp {...profile} />
      <TableArenaCameraRig
        userId={currentUserId}
        ownSeat={user?.seat ?? null}
        winnerSeat={winnerSeat}
        deathView={deathView}
        surfaceHeight={surfaceHeight}
        parts={parts}
        inspectsTable={inspectsTable || laysGunBack}
        watched={watchedSeat ? tableArenaSeatPositions[watchedSeat] : null}
        holdsGun={isAiming}
        firesAtWatched={phase === 'firing' && isOwnShot}
        shootsHimself={shootsHimself}
        looksAtLoad={isAlive && phase === 'loadReveal'}
        looksAtHeldGun={peekEndsAt > 0 && isAiming}
        canPickUpGun={inspectsTable && !gunPickedUp && peekEndsAt === 0}
        canUseItems={isAlive && props.canUseItems}
        onPickUpGun={props.onPickUpGun}
        onUseItem={props.onUseItem}
      />
      <Suspense fallback={null}>
        <ArenaRoom shadows={shadows} />
        <ArenaTable shadows={shadows} />
        {tableArenaSeats
          .filter((seat) => !players.some((player) => player.seat === seat))
          .map((seat) => (
            <EmptySeatMarker key={seat} seat={seat} />
          ))}
        {players
          .filter(({ id }) => id !== currentUserId || !seesArms)
          .map(({ id, seat }) => (
            <SeatChair key={id} seat={seat} shadows={shadows} />
          ))}
        <TableItems
          players={players}
          userId={isAlive && props.canUseItems ? currentUserId : null}
          shadows={shadows}
          parts={parts}
        />
        {skippedIds.map((id) => (
          <SkipMarker key={id} playerId={id} parts={parts} />
        ))}
        <TableGun
          surfaceHeight={surfaceHeight}
          holder={props.holder}
          restSeat={restSeat ?? 'south'}
          shadows={shadows}
          parts={parts}
        />
        {players.map((player) => (
          <SeatedCharacter
            key={player.id}
            playerId={player.id}
            seat={player.seat}
            skinItemId={player.skinItemId}
            turn={turnOf(player)}
            isTurnSkipped={skippedIds.includes(player.id)}
            isWinner={player.seat === winnerSeat}
            isOwn={player.id === currentUserId}
            view={viewOf(player)}
            lastShot={shownShot}
            gun={{
              // Adds the player's id, so a character need not name itself.
              grab: (withSound) => props.grabGun(player.id, withSound),
              release: (withSound) => props.releaseGun(player.id, withSound),
            }}
            holdsGun={holderId === player.id}
            surfaceHeight={surfaceHeight}
            shadows={shadows}
            parts={parts}
          />
        ))}
        <ShotEffects
          shot={lastShot}
          shotKey={shotKey}
          hasPostEffects={postFx !== 'off'}
          prepareEffects={props.prepareEffects}
          hitsViewer={lastShot !== null && lastShot.targetUserId === currentUserId}
          parts={parts}
        />
      </Suspense>
      <TableArenaPostEffects postFx={postFx} />
    </>
  );
}
