import { useFrame } from '@react-three/fiber';
import { useRef } from 'react';
import { type Group, type Object3D, Quaternion, Vector3 } from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';
import type { HotPotatoState } from '#rules/hot-potato/state.ts';
import type { UserId } from '#rules/records/ids.ts';
import { hotPotatoPassMs, type Presentation } from '../presentation.ts';
import { type GroundPoint, hotPotatoSeatRadius } from '../ring.ts';
import { easeInOutCubic } from './easing.ts';
import { HotPotatoBomb } from './HotPotatoBomb.tsx';

/** The bomb's middle in the hand's coordinates: it rests on the palm, whose normal is -z. */
const inHand = new Vector3(0, 0.06, -0.125);
/** Where a player without a hand holds the bomb: towards the middle of the ring. */
const holdHeight = 1.225;
const holdDistance = 0.32;
const arcHeight = 0.85;

interface BombCarrierProps {
  state: HotPotatoState;
  flight: Presentation['flight'];
  seats: ReadonlyMap<UserId, GroundPoint>;
  hands: ReadonlyMap<UserId, Object3D>;
  shadows: boolean;
  hasLight: boolean;
}

const turn = new Quaternion();
const end = new Vector3();

/** Keeps the bomb in its holder's hand, and lets it fly to the next one. */
export function BombCarrier({ state, flight, seats, hands, shadows, hasLight }: BombCarrierProps) {
  const bomb = useRef<Group>(null);
  const start = useRef<{ flight: Presentation['flight']; point: Vector3 } | null>(null);

  /** False for a player who is not in the ring. */
  function findHand(playerId: UserId, out: Vector3): boolean {
    const hand = hands.get(playerId);
    const seat = seats.get(playerId);
    if (hand) {
      hand.getWorldQuaternion(turn);
      const { x, y, z } = hand.getWorldPosition(out);
      out.copy(inHand).applyQuaternion(turn);
      out.set(out.x + x, out.y + y, out.z + z);
    } else if (seat) {
      const share = 1 - holdDistance / hotPotatoSeatRadius;
      out.set(seat.x * share, holdHeight, seat.z * share);
    }
    return hand !== undefined || seat !== undefined;
  }

  useFrame(() => {
    const group = bomb.current;
    if (!group) return;
    if (flight) {
      if (start.current?.flight !== flight) {
        const point = new Vector3();
        if (!findHand(flight.fromId, point)) return;
        start.current = { flight, point };
      }
      if (!findHand(flight.toId, end)) return;
      const share = easeInOutCubic(Math.min(1, (performance.now() - flight.startedAt) / hotPotatoPassMs));
      group.position.lerpVectors(start.current.point, end, share);
      group.position.y += arcHeight * Math.sin(share * Math.PI);
      group.visible = true;
      return;
    }
    const { bombHolderUserId, players, status } = state;
    const holder = players.find(({ id }) => id === bombHolderUserId);
    group.visible = status === 'playing' && holder?.isAlive === true && findHand(holder.id, group.position);
  }, frameOrder.environment);

  return <HotPotatoBomb ref={bomb} state={state} shadows={shadows} hasLight={hasLight} />;
}
