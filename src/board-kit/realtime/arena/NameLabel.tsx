import { useFrame } from '@react-three/fiber';
import { type RefObject, useEffect, useRef } from 'react';
import { type Object3D, Vector3 } from 'three';
import type { UserId } from '#rules/records/ids.ts';
import { frameOrder } from '../../frameOrder.ts';
import { createNameTag } from '../../seats/nameTag.ts';

interface NameLabelProps {
  /** Element over the 3D view that holds the names. */
  host: HTMLElement;
  name: string;
  /** UUID of a player without a badge: the name shows what he writes, and that he talks. */
  playerId?: UserId;
  color: string;
  /** Above the subject, in units. */
  height: number;
  subject: RefObject<Object3D | null>;
  /** Part of the subject with which the name disappears too. */
  figure?: Object3D;
  /** Names of characters below this height are hidden. */
  lowest: number;
  /** Size and background of the label. */
  className?: string;
}

const point = new Vector3();

/** A player's name over his head, as an HTML element that is only moved by transforms. */
export function NameLabel({
  host,
  name,
  playerId,
  color,
  height,
  subject,
  figure,
  lowest,
  className = 'max-w-32 px-2 text-[11px] bg-[#0c1420cc] text-white',
}: NameLabelProps) {
  const label = useRef<HTMLElement | null>(null);

  useEffect(() => {
    const { element, attach } = createNameTag(
      name,
      playerId ?? null,
      `rounded-full border py-0.5 font-semibold ${className}`,
    );
    element.style.borderColor = color;
    element.style.visibility = 'hidden';
    label.current = element;
    return attach(host);
  }, [host, name, playerId, color, className]);

  useFrame(({ camera, size }) => {
    const element = label.current;
    const target = subject.current;
    if (!element || !target) return;
    camera.updateMatrixWorld();
    point
      .copy(target.position)
      .setY(target.position.y + height)
      .project(camera);
    const isShown =
      target.visible &&
      figure?.visible !== false &&
      target.position.y >= lowest &&
      Math.abs(point.z) < 1 &&
      Math.abs(point.x) < 1.3 &&
      Math.abs(point.y) < 1.3;
    element.style.visibility = isShown ? 'visible' : 'hidden';
    if (!isShown) return;
    // Names of near characters cover those of distant ones.
    element.style.zIndex = String(Math.round(2000 - 10 * camera.position.distanceTo(target.position)));
    const x = ((point.x + 1) / 2) * size.width;
    const y = ((1 - point.y) / 2) * size.height;
    element.style.transform = `translate(${x}px, ${y}px) translate(-50%, -50%)`;
  }, frameOrder.environment);

  return null;
}
