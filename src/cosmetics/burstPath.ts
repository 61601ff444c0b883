/*
 * Computes the path of each icon in a collection burst, in viewport pixels as the fixed layer of
 * CollectBurst needs them. Random offsets make each burst look a little different.
 */
import type { MinerType } from './castleImages.ts';

interface Point {
  x: number;
  y: number;
}

export const particleCount = 7;
export const flightMs = 1030;
export const particleDelayMs = 40;

function centerOf(element: Element): Point {
  const { left, top, width, height } = element.getBoundingClientRect();
  return { x: left + width / 2, y: top + height / 2 };
}

/** Position of the header's counter; without one, 120 px above `start`. */
function burstTarget(type: MinerType, start: Point): Point {
  const target = document.querySelector(`[data-collect-target="${type}"]`);
  return target ? centerOf(target) : { x: start.x, y: start.y - 120 };
}

/** Keyframes of one icon: out of the miner to a ring, a short pause, then to the counter. */
export function particleKeyframes(index: number, size: number, anchor: Element, type: MinerType): Keyframe[] {
  const start = centerOf(anchor);
  const end = burstTarget(type, start);
  // Icons are spaced 2π / 7, about 0.9 rad, and each is shifted by at most 0.175, so neighbours
  // never swap places on the ring.
  const angle = (2 * Math.PI * index) / particleCount + (Math.random() - 0.5) * 0.35;
  const radius = 14 + Math.random() * 16;
  const ring = { x: start.x + Math.cos(angle) * radius, y: start.y + Math.sin(angle) * radius - 6 };
  const aim = { x: end.x + (Math.random() - 0.5) * 6, y: end.y + (Math.random() - 0.5) * 6 };
  // Moves the icon's centre, not its corner, onto the point: at x = 100 a 40 px icon is translated
  // by 80 px.
  const at = (point: Point, scale: number) =>
    `translate(${point.x - size / 2}px, ${point.y - size / 2}px) scale(${scale})`;
  const easing = 'cubic-bezier(0.22, 1, 0.36, 1)';
  // Of 1030 ms, the icon reaches the ring at about 206, rests until 381, arrives at about 948 and
  // then fades out.
  return [
    { offset: 0, opacity: 0, transform: at(start, 0.5), easing },
    { offset: 0.2, opacity: 1, transform: at(ring, 1.08), easing },
    { offset: 0.37, opacity: 1, transform: at(ring, 1), easing },
    { offset: 0.92, opacity: 1, transform: at(aim, 0.7), easing },
    { offset: 1, opacity: 0, transform: at(aim, 0.35) },
  ];
}
