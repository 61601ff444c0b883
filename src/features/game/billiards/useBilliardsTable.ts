/*
 * Connects the billiards scene to React, the pointer and the sounds. The scene and the pending
 * animation frame are kept in refs, so frames are drawn without rendering the component; only the
 * list of balls in play is React state. A change of state, rights or pause installs a new view and
 * starts drawing, and each frame requests the next while the scene reports movement. A pull is
 * stored on the scene, and its release turns it into a sent shot and calls onShoot.
 */
import { type PointerEvent, type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { getGameNow } from '#core/match/clock.ts';
import type { BilliardsBall, BilliardsShot, BilliardsState } from '#rules/billiards/billiards.ts';
import type { UserId } from '#rules/records/ids.ts';
import { aimingGap, drawBilliardsCue } from './cue.ts';
import { measurePull, movePull, shortestPull, startPull } from './pull.ts';
import {
  type BilliardsScene,
  createBilliardsScene,
  drawBilliardsScene,
  listBallsInPlay,
  showBilliardsState,
} from './scene.ts';
import type { BilliardsSoundController } from './sounds.ts';
import { billiardsOuterWidth, billiardsPullPower } from './table.ts';

interface BilliardsTableOptions {
  state: BilliardsState;
  userId: UserId | null;
  /** False while the user cannot play. */
  enabled: boolean;
  paused: boolean;
  sounds: RefObject<BilliardsSoundController | null>;
  onShoot(shot: BilliardsShot): void;
}

/** Game time at which a frame began. Its callback runs at uneven moments, which would be seen in fast balls. */
const frameTime = (frameStart: number) => getGameNow() - Math.max(0, performance.now() - frameStart);

/** Draws the table in its elements and lets the user shoot. */
export function useBilliardsTable({
  state,
  userId,
  enabled,
  paused,
  sounds,
  onShoot,
}: BilliardsTableOptions) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const ring = useRef<HTMLDivElement>(null);
  const stick = useRef<HTMLCanvasElement>(null);
  const scene = useRef<BilliardsScene>(null);
  const frame = useRef(0);
  const [ballsInPlay, setBallsInPlay] = useState<readonly BilliardsBall[]>(state.balls);
  const isMyTurn =
    enabled && userId !== null && state.currentTurnUserId === userId && state.status === 'playing';

  const draw = (now = getGameNow()) => {
    // Pointer events and timers draw as well. Cancelling the pending frame keeps them from
    // starting a second chain of frames beside the first.
    cancelAnimationFrame(frame.current);
    if (!scene.current) return;
    const isMoving = drawBilliardsScene(scene.current, now);
    // listBallsInPlay returns the same array until a ball drops, and React skips an update with an
    // identical value, so this is cheap in each frame.
    if (scene.current.view) setBallsInPlay(listBallsInPlay(scene.current.view));
    if (isMoving && !paused) frame.current = requestAnimationFrame((start) => draw(frameTime(start)));
  };
  // Lets the effect below call the latest draw, with the current value of paused, without
  // depending on a function that is new in each render.
  const redraw = useEffectEvent(draw);

  // Must stay before the effect that shows the state, which returns early as long as there is no
  // scene.
  useEffect(() => {
    const cue = stick.current?.getContext('2d');
    if (cue) drawBilliardsCue(cue);
    if (canvas.current && ring.current && stick.current) {
      scene.current = createBilliardsScene(canvas.current, ring.current, stick.current);
    }
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a pause stops the frames, its end starts them again
  useEffect(() => {
    if (!scene.current) return;
    const now = getGameNow();
    const controller = sounds.current;
    showBilliardsState(scene.current, { state, userId, isMyTurn, sounds: controller }, now);
    redraw();
    // Without a start time this is NaN, the comparison below is false and no timer is set.
    const untilTurn = Date.parse(state.turnStartedAt ?? '') - now;
    // Nothing moves before the first turn, whose beginning must be shown.
    const turnTimer = untilTurn > 0 ? setTimeout(redraw, untilTurn + 20) : undefined;
    // Uses the controller captured above, since the ref may be empty by now. Clearing the turn
    // keeps a late audio load from announcing a turn that is no longer shown.
    return () => {
      clearTimeout(turnTimer);
      cancelAnimationFrame(frame.current);
      controller?.roll([]);
      controller?.turn(null);
    };
  }, [state, userId, isMyTurn, paused, sounds]);

  // A missing start time parses to NaN, which makes the comparison false, so nobody can aim then.
  const canAim = () => isMyTurn && getGameNow() >= Date.parse(state.turnStartedAt ?? '');

  const drag = ({ clientX, clientY }: PointerEvent, table: BilliardsScene) => {
    if (!table.pull) return;
    const pull = movePull(table.pull, clientX, clientY);
    // The pull sound counts as heard only when it was really played; otherwise the next movement
    // tries again. After that it stays silent for the rest of the pull.
    const isHeard =
      pull.isHeard || (measurePull(pull).distance > shortestPull && sounds.current?.cue('pull') === true);
    table.pull = { ...pull, isHeard };
  };

  // Only the pointer that began the pull may move or end it; a second finger is ignored.
  const findPulled = ({ pointerId }: PointerEvent) =>
    scene.current?.pull?.pointerId === pointerId ? scene.current : null;

  const drop = (event: PointerEvent) => {
    const table = findPulled(event);
    if (!table) return;
    // A normal release has already cleared the pull, so the loss of capture that follows it finds
    // nothing to drop.
    table.pull = null;
    draw();
  };

  return {
    canvas,
    ring,
    stick,
    ballsInPlay,
    handlers: {
      onPointerDown(event: PointerEvent) {
        const table = scene.current;
        if (!table || table.pull || table.sent || event.button !== 0 || !canAim()) return;
        const { clientX: startX, clientY: startY, currentTarget, pointerId } = event;
        // With the capture, movements and the release still arrive when the pointer leaves the
        // table.
        currentTarget.setPointerCapture(pointerId);
        // Table units for each screen pixel. If the element is half as many pixels wide as the
        // outer table has units, the scale is 2 and a drag of 10 pixels measures 20 units.
        const scale = billiardsOuterWidth / currentTarget.getBoundingClientRect().width;
        table.pull = startPull({ pointerId, startX, startY, scale });
        draw();
      },
      onPointerMove(event: PointerEvent) {
        const table = findPulled(event);
        if (!table) return;
        drag(event, table);
        draw();
      },
      onPointerUp(event: PointerEvent) {
        const table = findPulled(event);
        if (!table?.pull) return;
        // The release can lie at a point that no move event reported, so the pull is updated once
        // more before it is measured.
        drag(event, table);
        const { angle, distance } = measurePull(table.pull);
        table.pull = null;
        const now = getGameNow();
        // The turn may have changed during the pull, so the right to shoot is checked again. A
        // pull that is too short cancels the shot.
        if (distance > shortestPull && canAim()) {
          const power = billiardsPullPower(distance);
          // The shot is noted before onShoot is called. It keeps the cue on the table, swinging
          // from the gap of the release, and blocks a new pull until another state arrives.
          table.sent = { angle, power };
          table.backswing = { fromGap: aimingGap(power), startedAt: now };
          onShoot({ angle, power });
        }
        draw();
      },
      onPointerCancel: drop,
      onLostPointerCapture: drop,
    },
  };
}
