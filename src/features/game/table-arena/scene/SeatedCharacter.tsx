/*
 * Animates one seated player by layering computed hand and head movements over animation clips.
 * The body and its clips are built once per skin and seat, while the frame callback reads the
 * newest props from a ref and the game clock. In each frame it lets the clips follow the turn,
 * advances the mixer, derives the weights for reaching, looking and raising hands, and applies
 * them as a pose. The body's bones are shared with the rest of the scene through parts.
 */
import { useFrame } from '@react-three/fiber';
import { useEffect, useMemo, useRef } from 'react';
import { type Group, MathUtils } from 'three';
import { damp } from '#board-kit/damping.ts';
import { frameOrder } from '#board-kit/frameOrder.ts';
import { useMediaGltf } from '#board-kit/loading/modelLoading.ts';
import { seatColorAt } from '#board-kit/realtime/arena/arenaGame.ts';
import { keepArmsOnly } from '#board-kit/rig/keepArmsOnly.ts';
import { defaultSkinModelUrl, skinModelUrl } from '#board-kit/rig/skinModels.ts';
import { gunReachCurve } from '#board-kit/rig/upperBodyPose.ts';
import { getGameNow } from '#core/match/clock.ts';
import { skinIdOfItem } from '#rules/characterSkins.ts';
import type { UserId } from '#rules/records/ids.ts';
import { type TableArenaSeat, tableArenaSeats } from '#rules/table-arena/state.ts';
import { tableArenaGapMs, tableArenaPickupMs, tableArenaTurnLeadMs } from '#rules/table-arena/timing.ts';
import type { SceneParts } from './sceneParts.ts';
import { createSeatedBody } from './seatedBody.ts';
import { type GunHand, SeatedClips, type SeatedTurn } from './seatedClips.ts';
import { seatFacingYaw, tableSeatPosition } from './seats.ts';

const { smoothstep } = MathUtils;

interface SeatedCharacterProps {
  playerId: UserId;
  seat: TableArenaSeat;
  skinItemId: string | null;
  turn: SeatedTurn;
  isTurnSkipped: boolean;
  /** He has won, and the camera looks at his face. */
  isWinner: boolean;
  /** He waits for the user's own hands; then he doesn't look at the gun. */
  isOwn: boolean;
  /**
   * With 'none' the body is only hidden; its clips and pose go on running.
   */
  view: 'whole' | 'arms' | 'none';
  /** Key of a shot from before, which is not played. */
  lastShot: string | null;
  gun: GunHand;
  holdsGun: boolean;
  surfaceHeight: number;
  shadows: boolean;
  parts: SceneParts;
}

/** 0 to 1 and back while he holds the gun before his eyes. */
function inspectionAt(peekEndsAt: number, now: number): number {
  // Counts from the moment that lies the turn lead before the peek's end, plus the pickup time. If
  // the gap were 1000 ms, the value would rise until 350, stay at 1 until 650 and be back at 0 at
  // 1000; outside the gap it is 0.
  const since = now - peekEndsAt + tableArenaTurnLeadMs - tableArenaPickupMs;
  return smoothstep(Math.min(since, tableArenaGapMs - since), 0, 0.35 * tableArenaGapMs);
}

/** A player on his chair, whose hands rest on the table, take the gun or are raised. */
export function SeatedCharacter(props: SeatedCharacterProps) {
  const { playerId, seat, skinItemId, view, shadows, parts } = props;
  const base = useMediaGltf(defaultSkinModelUrl);
  const skin = useMediaGltf(skinModelUrl(skinIdOfItem(skinItemId)));
  const bodyPlace = useRef<Group>(null);
  const latest = useRef(props);
  // Lets callbacks that outlive a render see current props without rebuilding the body or the
  // clips.
  latest.current = props;

  const body = useMemo(() => {
    const clothes = seatColorAt(tableArenaSeats.indexOf(seat));
    return createSeatedBody(base, skin, clothes, shadows);
  }, [base, skin, seat, shadows]);
  const clips = useMemo(() => {
    // Forwards to whichever gun is current, so a new gun prop doesn't restart the animations.
    const gun: GunHand = {
      grab: (withSound) => latest.current.gun.grab(withSound),
      release: (withSound) => latest.current.gun.release(withSound),
    };
    // Starts each seat at another point of the idle clip, or all players would move in step.
    const idleOffset = tableArenaSeats.indexOf(seat) / tableArenaSeats.length;
    // Read only when the clips are created; later changes reach them through the frame callback.
    const { holdsGun, lastShot } = latest.current;
    return new SeatedClips(body.character, body.mixer, gun, lastShot, idleOffset, holdsGun);
  }, [body, seat]);
  // Ends before the next effect, which releases the whole character.
  useEffect(() => (view === 'arms' ? keepArmsOnly(body.character) : undefined), [body, view]);
  useEffect(() => {
    parts.bones.set(playerId, body.bones);
    return () => {
      parts.bones.delete(playerId);
      body.release();
    };
  }, [parts, playerId, body]);

  const headWeight = useRef(0);
  const raised = useRef(0);
  const yaw = seatFacingYaw(seat);
  useFrame((_, frameSeconds) => {
    const { turn, isOwn, isTurnSkipped, isWinner, surfaceHeight } = latest.current;
    const { isAlive, isOnTurn, hasPickedUpGun, canPickUpGun, peekEndsAt } = turn;
    // After a pause of two seconds the animation goes on by 0.1 seconds instead of jumping.
    const seconds = Math.min(frameSeconds, 0.1);
    const now = getGameNow();
    // The order matters: the clip pose is restored before the mixer runs, and the computed pose is
    // applied after it, or the mixer would overwrite it.
    body.pose.restoreAnimation();
    clips.follow(turn, now);
    body.mixer.update(seconds);
    if (isWinner) body.smile();

    const motion = clips.motionProgress(turn, now);
    // The gun changes hands halfway through the reaching motion.
    if (motion !== null) clips.hold(motion >= 0.5, true);
    const { reach, lift, emptyHandWeight } = gunReachCurve(motion ?? 1);
    const inspectGun = peekEndsAt > now ? inspectionAt(peekEndsAt, now) : 0;

    // Others look at the gun only while it waits to be taken, not during a peek.
    const awaitsGun = !isOwn && isAlive && isOnTurn && canPickUpGun && !hasPickedUpGun && peekEndsAt <= now;
    const attention = Number(awaitsGun && clips.name === 'Idle');
    // The strongest reason to turn the head wins; a reach of 0.5 alone asks for 0.18.
    headWeight.current = damp(headWeight.current, Math.max(attention, 0.36 * reach, inspectGun), 8, seconds);
    const idle = clips.weightOf('Idle');
    // Both idle clips keep the hands on the table, and their weights together may not exceed 1.
    const resting = Math.min(1, idle + clips.weightOf('IdleGun'));
    raised.current = damp(raised.current, Number(isTurnSkipped && isAlive), 13, seconds);
    // Outside a motion the right hand rests fully only in 'Idle', since otherwise it may hold the
    // gun. The narrow smoothstep brings the damped value, which merely approaches its goal, to
    // exactly 0 or 1.
    body.pose.apply({
      body: bodyPlace.current,
      tableGrip: parts.tableGrip,
      surfaceY: surfaceHeight,
      yaw,
      headWeight: headWeight.current,
      leftWeight: resting,
      rightWeight: motion === null ? (clips.name === 'Idle' ? resting : idle) : emptyHandWeight,
      raisedHandsWeight: smoothstep(raised.current, 0.001, 0.999) * idle,
      reach,
      lift,
      inspectGun,
    });
  }, frameOrder.characters);

  const { x, z } = tableSeatPosition(seat);
  return (
    <group position={[x, 0, z]} rotation-y={yaw}>
      <group ref={bodyPlace} visible={view !== 'none'}>
        <primitive object={body.character} />
      </group>
    </group>
  );
}
