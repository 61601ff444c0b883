import { useFrame, useThree } from '@react-three/fiber';
import { useEffect, useRef } from 'react';
import { Vector3 } from 'three';
import type { TableArenaSeat } from '#rules/table-arena/state.ts';
import { tableItemPosition } from './scene/TableItems.tsx';

const itemHeight = 0.16;
const gap = 4;
/** The panel stays in the lower part of the screen. */
const highest = 0.6;
const point = new Vector3();

interface OwnItemsProjectorProps {
  seat: TableArenaSeat;
  /** Number of the user's items. */
  count: number;
  /** Stands at the bottom of its parent element. */
  panel: HTMLElement;
}

/** Keeps the user's panel above his items, wherever the camera shows them. */
export function OwnItemsProjector({ count, panel, seat }: OwnItemsProjectorProps) {
  const canvas = useThree(({ gl }) => gl.domElement);
  const bottom = useRef(0);

  useEffect(() => {
    const measure = () => {
      const host = panel.parentElement?.getBoundingClientRect();
      bottom.current = (host?.bottom ?? 0) - canvas.getBoundingClientRect().top;
    };
    const observer = new ResizeObserver(measure);
    observer.observe(canvas);
    observer.observe(panel);
    return () => {
      observer.disconnect();
      panel.style.transform = '';
    };
  }, [canvas, panel]);

  useFrame(({ camera, size }) => {
    const [x, y, z] = tableItemPosition(seat, 0, 1);
    const top = ((1 - point.set(x, y + itemHeight, z).project(camera).y) / 2) * size.height - gap;
    const isCovered = count > 0 && top < bottom.current;
    const rise = isCovered ? bottom.current - Math.max(top, highest * size.height) : 0;
    panel.style.transform = `translateY(${-rise}px)`;
  }, -1);

  return null;
}
