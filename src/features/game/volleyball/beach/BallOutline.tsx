import { useFrame } from '@react-three/fiber';
import { type RefObject, useRef } from 'react';
import { MathUtils, PerspectiveCamera, Vector3 } from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';
import type { SnapshotBuffer } from '#board-kit/realtime/snapshotBuffer.ts';
import { volleyballBody } from '#rules/volleyball/court.ts';

/** Width of the outline's element in pixels, before it is scaled to the ball. */
export const outlineSize = 48;

const point = new Vector3();

interface BallOutlineProps {
  playback: SnapshotBuffer;
  /** Lies over the players' names, which often cover the ball. */
  outline: RefObject<HTMLElement | null>;
  /** Have a hole where the ball is. */
  controls: RefObject<HTMLElement | null>;
}

/** Reading an element's place in every frame would make the browser lay out the page. */
interface Measured {
  element: HTMLElement;
  /** Of the canvas at that time. */
  size: object;
  top: number;
  height: number;
}

function cutHole(controls: Measured, x: number, y: number, radius: number) {
  const top = y - controls.top;
  const isHidden = top > -radius && top < controls.height + radius;
  controls.element.style.maskImage = isHidden
    ? `radial-gradient(circle at ${x}px ${top}px, #0000 ${radius}px, #000 ${radius + 1}px)`
    : '';
}

/** Keeps the outline around the ball, and the ball visible behind the controls. */
export function BallOutline({ playback, outline, controls }: BallOutlineProps) {
  const measured = useRef<Measured | null>(null);
  useFrame(({ camera, size }) => {
    const ball = playback.sampleBall();
    if (!outline.current || !(camera instanceof PerspectiveCamera)) return;
    camera.updateMatrixWorld();
    if (ball) point.set(ball.x, ball.y, ball.z).applyMatrix4(camera.matrixWorldInverse);
    const depth = -point.z;
    if (ball) point.applyMatrix4(camera.projectionMatrix);
    const isShown = ball !== null && Math.abs(point.z) < 1;
    outline.current.style.visibility = isShown ? 'visible' : 'hidden';
    if (!isShown) {
      if (controls.current) controls.current.style.maskImage = '';
      return;
    }
    const x = ((point.x + 1) / 2) * size.width;
    const y = ((1 - point.y) / 2) * size.height;
    const pixelsPerUnit = size.height / (2 * Math.tan(MathUtils.degToRad(camera.fov / 2)) * depth);
    const scale = (2.15 * volleyballBody.ballRadius * pixelsPerUnit) / outlineSize;
    outline.current.style.transform = `translate(${x}px, ${y}px) translate(-50%, -50%) scale(${scale})`;
    const element = controls.current;
    if (!element) return;
    if (measured.current?.element !== element || measured.current.size !== size) {
      measured.current = { element, size, top: element.offsetTop, height: element.offsetHeight };
    }
    cutHole(measured.current, x, y, (scale * outlineSize) / 2);
  }, frameOrder.environment);
  return null;
}
