/*
 * Moves the camera in every frame and turns pointer events on the canvas into head turns, gun
 * pickups and item uses. The frame callback picks one view by priority: winner, dying player,
 * overhead, own shot at himself, and last the normal seat. Dragging writes `seatView.turn`, while
 * the frame steps the same `seatView`, so the two meet in that object without a React render. The
 * listeners read the props through `latest`, because they are attached once and outlive many
 * renders.
 */
import { useFrame, useThree } from '@react-three/fiber';
import { useEffect, useRef, useState } from 'react';
import { PerspectiveCamera, Vector3 } from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { TableArenaSeat } from '#rules/table-arena/state.ts';
import {
  DyingView,
  lookAtShooter,
  lookFromAbove,
  type SeatTargets,
  SeatView,
  WinnerView,
} from './cameraMoves.ts';
import type { DeathViewMode } from './deathView.ts';
import { type SceneParts, worldPositionOf } from './sceneParts.ts';
import { tableArenaSeatPositions } from './seats.ts';
import { findItemOf, isHit } from './touch.ts';

export interface TableArenaCameraRigProps extends SeatTargets {
  userId: UserId | null;
  /** Null for a spectator. */
  ownSeat: TableArenaSeat | null;
  winnerSeat: TableArenaSeat | null;
  shootsHimself: boolean;
  deathView: DeathViewMode;
  surfaceHeight: number;
  parts: SceneParts;
  canPickUpGun: boolean;
  canUseItems: boolean;
  onPickUpGun: () => void;
  onUseItem: (itemId: string) => void;
}

/**
 * A drag of 100 pixels turns the view by 0.5 radians; the limit of about 0.785 is reached after
 * 157.
 */
const radiansPerPixel = 0.005;
/** Far enough to see both neighbours on an upright screen. */
const furthestTurn = 0.25 * Math.PI;
/** Further touches of the same thing are ignored while the server answers. */
const answerMs = 1000;
/**
 * Scratch vectors, overwritten in each frame of the seat view to avoid new objects; copy them to
 * keep a value.
 */
const gunPosition = new Vector3();
const headPosition = new Vector3();

/** The user's eyes, and what he touches in the scene. */
export function TableArenaCameraRig(props: TableArenaCameraRigProps) {
  const { ownSeat, winnerSeat, deathView, parts } = props;
  const { camera, gl } = useThree();
  const latest = useRef(props);
  latest.current = props;
  const [seatView] = useState(() => new SeatView());
  const dying = useRef<DyingView>(null);
  const winner = useRef<WinnerView>(null);

  useFrame((_, frameSeconds) => {
    if (!(camera instanceof PerspectiveCamera)) return;
    // After a pause of 2 seconds the moves advance by 0.1 only, so they go on smoothly instead of
    // jumping to their end.
    const seconds = Math.min(frameSeconds, 0.1);
    const ownBones = props.userId ? parts.bones.get(props.userId) : undefined;
    if (winnerSeat) {
      // Made in the first frame with a winner, from the camera as it stands then, and kept for the
      // following steps.
      winner.current ??= new WinnerView(camera, winnerSeat);
      winner.current.step(camera, seconds);
    } else if (deathView === 'follow') {
      dying.current ??= new DyingView();
      dying.current.step(camera, ownBones, seconds);
    } else if (deathView === 'overhead' || !ownSeat) {
      lookFromAbove(camera);
    } else {
      const seat = tableArenaSeatPositions[ownSeat];
      if (props.shootsHimself) {
        lookAtShooter(camera, seat);
      } else {
        const gun = worldPositionOf(parts.gun.current, gunPosition);
        const head = ownBones?.head?.getWorldPosition(headPosition);
        seatView.step(camera, seat, props.surfaceHeight, props, gun, head, seconds);
      }
    }
    // Anything that reads the camera later in this frame, before rendering, would otherwise get
    // the matrices of the previous pose.
    camera.updateMatrixWorld();
  }, frameOrder.camera);

  useEffect(() => {
    const { domElement } = gl;
    let draggedFrom: number | null = null;
    let touched = { name: '', at: 0 };

    const isOverGun = (event: PointerEvent) =>
      latest.current.canPickUpGun && isHit(event, camera, parts.gunTarget.current);
    const findOwnItem = ({ userId, canUseItems }: TableArenaCameraRigProps, event: PointerEvent) =>
      userId && canUseItems ? findItemOf(userId, event, camera, parts.items.current) : null;

    function press(event: PointerEvent) {
      const { winnerSeat, deathView, onPickUpGun, onUseItem } = latest.current;
      // Button 0 is also what a finger or pen reports on contact. Once the user has been shot or a
      // winner is shown, a press neither touches nor drags.
      if (event.button !== 0 || winnerSeat || deathView !== 'none') return;
      const thing = isOverGun(event) ? 'gun' : findOwnItem(latest.current, event);
      if (thing) {
        // After a touch at 5000 ms, one of the same thing at 5600 is dropped and starts no drag
        // either; another thing is accepted at once.
        if (thing === touched.name && event.timeStamp - touched.at < answerMs) return;
        touched = { name: thing, at: event.timeStamp };
        return thing === 'gun' ? onPickUpGun() : onUseItem(thing);
      }
      draggedFrom = event.clientX;
      // With the capture, moves and the release still arrive here when the pointer leaves the
      // canvas.
      domElement.setPointerCapture(event.pointerId);
      domElement.style.cursor = 'grabbing';
    }
    function move(event: PointerEvent) {
      const { ownSeat, winnerSeat, deathView } = latest.current;
      if (winnerSeat) {
        domElement.style.cursor = 'default';
      } else if (draggedFrom === null) {
        const isTouchable = isOverGun(event) || findOwnItem(latest.current, event);
        domElement.style.cursor = isTouchable ? 'pointer' : 'grab';
      } else if (ownSeat && deathView === 'none') {
        // Dragging to the right lowers the turn. Since `draggedFrom` advances with each move, a
        // drag past the limit leaves no surplus, and turning back works from the first pixel.
        const turn = seatView.turn - (event.clientX - draggedFrom) * radiansPerPixel;
        seatView.turn = Math.max(-furthestTurn, Math.min(furthestTurn, turn));
        draggedFrom = event.clientX;
      }
    }
    function release(event: PointerEvent) {
      draggedFrom = null;
      // Runs after the drag has ended, so the cursor changes at once to the one for whatever lies
      // under the pointer.
      move(event);
    }
    const listeners = { pointerdown: press, pointermove: move, pointerup: release, pointercancel: release };
    // Otherwise the browser could take a finger's drag for scrolling and cancel the pointer.
    domElement.style.touchAction = 'none';
    for (const [name, listener] of Object.entries(listeners)) {
      domElement.addEventListener(name as keyof typeof listeners, listener);
    }
    return () => {
      for (const [name, listener] of Object.entries(listeners)) {
        domElement.removeEventListener(name as keyof typeof listeners, listener);
      }
    };
  }, [camera, gl, parts, seatView]);
  return null;
}
