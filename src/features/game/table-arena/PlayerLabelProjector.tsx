/*
 * Projects a point over each player's seat through the camera and writes the resulting pixel
 * places straight into the label elements, so following the camera needs no React render. An
 * observer stores label sizes and the allowed area in a ref; the frame callback reads that ref,
 * decides which labels are visible, collects their wanted places and lets placeLabels settle
 * collisions before it sets the transforms.
 */
import { useFrame, useThree } from '@react-three/fiber';
import { type RefObject, useEffect, useRef } from 'react';
import { Vector3 } from 'three';
import type { UserId } from '#rules/records/ids.ts';
import type { TableArenaSeat } from '#rules/table-arena/state.ts';
import { type Bounds, placeLabels, type WantedLabel } from './labelPlaces.ts';
import { tableArenaSeatPositions } from './scene/seats.ts';

export interface LabelAnchor {
  playerId: UserId;
  seat: TableArenaSeat;
  isHidden: boolean;
  /** The sign for it is between head and label. */
  isSkipped: boolean;
  isTarget: boolean;
}

const labelHeight = 1.6;
const skippedLabelHeight = 1.85;
const chinHeight = 1;
const margin = 8;
const point = new Vector3();
const chin = new Vector3();

interface PlayerLabelProjectorProps {
  anchors: readonly LabelAnchor[];
  labels: RefObject<Map<string, HTMLElement>>;
  /** The labels stay inside it. */
  area: HTMLElement | null;
}

interface Sizes {
  bounds: Bounds;
  byPlayerId: Map<string, { width: number; height: number }>;
}

const show = ({ style }: HTMLElement, isShown: boolean) => {
  style.visibility = isShown ? 'visible' : 'hidden';
};

/** Moves the players' labels over their heads in every frame. */
export function PlayerLabelProjector({ anchors, labels, area }: PlayerLabelProjectorProps) {
  const canvas = useThree(({ gl }) => gl.domElement);
  const sizes = useRef<Sizes | null>(null);

  // Sizes are read when they change, not in every frame.
  useEffect(() => {
    // Bounds are relative to the canvas: on a canvas 400 pixels wide that the area fully covers,
    // labels may span from 8 to 392.
    const measure = () => {
      const view = canvas.getBoundingClientRect();
      const inner = area?.getBoundingClientRect() ?? view;
      sizes.current = {
        bounds: {
          left: Math.max(0, inner.left - view.left) + margin,
          right: Math.min(view.width, inner.right - view.left) - margin,
          top: Math.max(0, inner.top - view.top) + margin,
          bottom: Math.min(view.height, inner.bottom - view.top) - margin,
        },
        byPlayerId: new Map(
          [...labels.current].map(([id, { offsetHeight, offsetWidth }]) => [
            id,
            { width: offsetWidth, height: offsetHeight },
          ]),
        ),
      };
    };
    const observer = new ResizeObserver(measure);
    for (const element of [canvas, area, ...anchors.map(({ playerId }) => labels.current.get(playerId))]) {
      if (element) observer.observe(element);
    }
    return () => observer.disconnect();
  }, [canvas, area, anchors, labels]);

  useFrame(({ camera, size }) => {
    // The observer reports once after it starts observing; until then there are no sizes to place
    // labels with.
    if (!sizes.current) return;
    const { bounds, byPlayerId } = sizes.current;
    // Rendering would refresh the camera matrices only after this callback, and the labels would
    // trail a moving camera by a frame.
    camera.updateMatrixWorld();
    const shown: { element: HTMLElement; wanted: WantedLabel }[] = [];
    for (const { isHidden, isSkipped, isTarget, playerId, seat } of anchors) {
      const element = labels.current.get(playerId);
      const box = byPlayerId.get(playerId);
      if (!element || !box) continue;
      const { x, z } = tableArenaSeatPositions[seat];
      // View space comes first because the camera looks along negative z there. The side must also
      // be read before projection, which mirrors x for points behind the camera.
      point.set(x, isSkipped ? skippedLabelHeight : labelHeight, z).applyMatrix4(camera.matrixWorldInverse);
      const isInFront = point.z < 0;
      const side = Math.sign(point.x);
      point.applyMatrix4(camera.projectionMatrix);
      const isNear = Math.abs(point.x) <= 1.2 && Math.abs(point.y) <= 1.25;
      // A target stays visible even out of view, as its button is needed to shoot at that player.
      const isShown = !isHidden && (isTarget || (isInFront && isNear));
      show(element, isShown);
      if (!isShown) continue;
      const toY = (projected: Vector3) => ((1 - projected.y) / 2) * size.height;
      const middle = (bounds.top + bounds.bottom) / 2;
      // Behind the camera the label goes to the screen edge on the player's side: side -1 gives x
      // 0, side 1 gives the full width, both at middle height.
      const place = isInFront
        ? {
            x: ((point.x + 1) / 2) * size.width,
            y: toY(point),
            chinY: Math.abs(point.x) > 1 ? bounds.top : toY(chin.set(x, chinHeight, z).project(camera)),
          }
        : { x: ((side + 1) / 2) * size.width, y: middle, chinY: middle };
      shown.push({ element, wanted: { ...place, ...box, isTarget } });
    }
    const boxes = placeLabels(
      shown.map(({ wanted }) => wanted),
      bounds,
    );
    // The boxes come back in the order of the wanted labels, so the index finds the element.
    for (const [index, { left, top }] of boxes.entries()) {
      const element = shown[index]?.element;
      if (element) element.style.transform = `translate(${left}px, ${top}px)`;
    }
  }, -1);

  return null;
}
