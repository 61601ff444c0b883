/*
 * Draws the rivals' names as HTML elements over the canvas and returns nothing to React. The
 * elements are made when the players, names or user change, then attached to the host and measured
 * in an effect. In each frame every living rival's head is projected to pixels, and a second pass
 * clamps the names to the picture, stacks those that overlap and writes their styles. The two
 * passes must stay apart, as stacking a name needs the positions of the others.
 */
import { useFrame } from '@react-three/fiber';
import { useEffect, useMemo } from 'react';
import { Vector3 } from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';
import { createNameTag } from '#board-kit/seats/nameTag.ts';
import { laneWidth } from '#rules/laser-runner/course.ts';
import { laneOffsetAt, runnerPoseAt, trackCenterX } from '#rules/laser-runner/runner.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { CharacterPlayer } from '#rules/records/realtime.ts';
import type { CourseClock } from './courseClock.ts';
import type { LiveRun } from './liveRun.ts';
import { clothesColor } from './runnerColors.ts';

/** Above a runner's feet, in units. */
const labelHeight = 2.05;
/** Between names above each other, in pixels. */
const lineHeight = 26;
/**
 * Least gap between a name and the left or right edge of the picture, in pixels.
 */
const margin = 6;
/** This far beside the picture a runner's name has risen to the horizon, in pixels. */
const riseWidth = 120;

/**
 * Reused for each projection to avoid allocating in every frame. It holds one result at a time, so
 * `screenY` must be read before the next `set`.
 */
const point = new Vector3();

interface RivalLabelsProps {
  run: LiveRun;
  clock: CourseClock;
  players: readonly CharacterPlayer[];
  nameByPlayerId: ReadonlyMap<UserId, string>;
  userId: UserId | null;
  host: HTMLElement;
}

/**
 * The other runners' names over their heads. Those beside the picture stand at its edge, at the height of the horizon,
 * where they hide no beam. Names that would cover each other are listed, the nearest lowest.
 */
export function RivalLabels(props: RivalLabelsProps) {
  const { run, clock, players, nameByPlayerId, userId, host } = props;
  const labels = useMemo(() => {
    const rivals = players.filter(({ id }) => id !== userId);
    return rivals.map((player) => {
      const { element, attach } = createNameTag(
        nameByPlayerId.get(player.id) ?? player.userId,
        player.id,
        'max-w-24 rounded-full border-2 bg-[#0c1420cc] px-2 text-[11px] leading-5 font-bold text-white',
      );
      element.style.borderColor = clothesColor(player);
      // Hidden until a frame has given it a position; otherwise it would flash at its unplaced
      // spot.
      element.style.visibility = 'hidden';
      return { id: player.id, element, attach, width: 0 };
    });
  }, [players, nameByPlayerId, userId]);

  // Attaching comes first, because an element outside the document has an `offsetWidth` of 0.
  useEffect(() => {
    const removals = labels.map(({ attach }) => attach(host));
    // Measured once, as reading a size in each frame would lay out the page.
    for (const label of labels) label.width = label.element.offsetWidth;
    return () => {
      for (const remove of removals) remove();
    };
  }, [host, labels]);

  useFrame(({ camera, size }) => {
    const { count, players: runners, startsAt } = run.data;
    const elapsed = Math.max(0, clock.now() - startsAt);
    // The camera may have moved since the last render, and `project` reads its inverse world
    // matrix. Without this the names could trail the picture by a frame.
    camera.updateMatrixWorld();
    // Projected y runs from 1 at the top to -1 at the bottom, pixels run downwards: 1 gives 0, 0
    // gives half the height.
    const screenY = () => ((1 - point.y) / 2) * size.height;
    // A point far ahead at the camera's own height lies on the horizon, wherever the camera's tilt
    // puts that on the screen.
    point.set(camera.position.x, camera.position.y, camera.position.z - 1000).project(camera);
    const horizon = screenY() + lineHeight / 2;
    const placed = labels.map(({ element, id, width }) => {
      const runner = runners.find((other) => other.id === id);
      // A null x marks a runner who is out or absent from the snapshot; the second pass hides his
      // name and leaves it out of the stacks.
      if (!runner?.alive) return { element, width, x: null, y: 0 };
      const x = trackCenterX(runner.track, count) + laneOffsetAt(runner, elapsed) * laneWidth;
      point.set(x, labelHeight + runnerPoseAt(runner, elapsed).bottom, 0).project(camera);
      return {
        element,
        width,
        x: ((point.x + 1) / 2) * size.width,
        y: screenY(),
      };
    });
    const middle = size.width / 2;
    // Keeps the whole name in the picture: one 80 pixels wide has its centre at least 46 pixels
    // from either edge.
    const inside = ({ width, x }: { width: number; x: number }) => {
      const least = width / 2 + margin;
      return Math.min(size.width - least, Math.max(least, x));
    };
    for (const label of placed) {
      const { element, width, x, y } = label;
      const visibility = x === null ? 'hidden' : 'visible';
      if (element.style.visibility !== visibility) element.style.visibility = visibility;
      if (x === null) continue;
      const shownX = inside({ width, x });
      // Names on the same half that overlap this one once clamped and whose runners are closer to
      // the middle. Each lifts this name by one line, so the closest stays lowest.
      const nearer = placed.filter(
        (other) =>
          other.x !== null &&
          other.x < middle === x < middle &&
          Math.abs(other.x - middle) < Math.abs(x - middle) &&
          Math.abs(inside({ width: other.width, x: other.x }) - shownX) < (other.width + width) / 2,
      );
      // The share of the way to the horizon, from how far clamping moved the name. With a width of
      // 80, an x of -40 is shown at 46, so 86 / 120 gives about 0.72.
      const rise = Math.min(1, Math.abs(x - shownX) / riseWidth);
      const shownY = y + (horizon - y) * rise - nearer.length * lineHeight;
      element.style.transform = `translate(${shownX}px, ${shownY}px) translate(-50%, -50%)`;
    }
  }, frameOrder.environment);

  return null;
}
