import { useFrame } from '@react-three/fiber';
import { MathUtils, Vector3 } from 'three';
import { frameOrder } from './frameOrder.ts';

export interface LabelAnchor {
  id: string;
  position: readonly [x: number, y: number, z: number];
  opacity: number;
}

interface ScreenLabelProjectorProps {
  anchors: readonly LabelAnchor[];
  /** Elements over the 3D view by anchor id, each at the view's top left corner. */
  labelRefs: ReadonlyMap<string, HTMLElement>;
}

const point = new Vector3();
/** Least distance in pixels from the view's sides. */
const margin = 4;

/** Measured once for each label, as reading it in every frame would slow down the page. */
const widths = new WeakMap<HTMLElement, number>();

function widthOf(label: HTMLElement): number {
  const width = widths.get(label) ?? label.offsetWidth;
  widths.set(label, width);
  return width;
}

/** Keeps HTML labels over points of the scene; their bottom centre is at the anchor. */
export function ScreenLabelProjector({ anchors, labelRefs }: ScreenLabelProjectorProps) {
  useFrame(({ camera, size }) => {
    for (const { id, position, opacity } of anchors) {
      const label = labelRefs.get(id);
      if (!label) continue;
      const { x, y, z } = point.set(...position).project(camera);
      const isShown = z < 1 && Math.abs(x) <= 1.25 && Math.abs(y) <= 1.3;
      label.style.visibility = isShown ? 'visible' : 'hidden';
      label.style.opacity = isShown ? String(opacity) : '0';
      if (!isShown) continue;
      const half = widthOf(label) / 2 + margin;
      const centre = (0.5 + 0.5 * x) * size.width;
      // The name of a player who is seen is not cut off at the side.
      const left = Math.abs(x) > 1 ? centre : MathUtils.clamp(centre, half, size.width - half);
      const top = (0.5 - 0.5 * y) * size.height;
      label.style.transform = `translate(${left}px, ${top}px) translate(-50%, -100%)`;
      // Names of near players cover those of distant ones.
      label.style.zIndex = String(Math.round(1000 * (1 - z)));
    }
  }, frameOrder.environment);
  return null;
}
