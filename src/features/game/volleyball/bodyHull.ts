/*
 * Makes a see-through hull by turning the body's outline around the vertical axis. The caller adds
 * hull to a scene, passes the player's height to follow as it changes, and calls release at the
 * end, since three.js does not free geometries and materials by itself.
 */
import { LatheGeometry, Mesh, MeshBasicMaterial, Vector2 } from 'three';
import { bodyCenterHeight, bodyOutline, groundTolerance, standingHeight } from '#rules/volleyball/court.ts';

/** Shows the volume from which the ball bounces. */
export function createBodyHull(color: string) {
  const outline = bodyOutline(1).map(({ height, radius }) => new Vector2(radius, height));
  const geometry = new LatheGeometry(outline, 32);
  const material = new MeshBasicMaterial({ color, transparent: true, opacity: 0.2, depthWrite: false });
  const hull = new Mesh(geometry, material);
  // Full size in the air, squashed to standingHeight on the ground; the centre moves with the
  // scale.
  const follow = (height: number) => {
    const scale = height > groundTolerance ? 1 : standingHeight;
    hull.scale.y = scale;
    hull.position.y = bodyCenterHeight(scale);
  };
  follow(0);
  const release = () => {
    geometry.dispose();
    material.dispose();
  };
  return { hull, follow, release };
}
