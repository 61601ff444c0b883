/*
 * Builds the shaft's rim: stone posts and sill, gold rails and caps, a lantern on each post and a
 * halo around it. `listPosts` gives the places that posts, lanterns and halos share, so these stay
 * aligned. Parts with the same material are merged into one geometry, which keeps the whole rim to
 * three draw calls. All of it is built again when `distance` changes.
 */
import { useEffect, useMemo } from 'react';
import {
  AdditiveBlending,
  BoxGeometry,
  type BufferGeometry,
  CanvasTexture,
  Color,
  CylinderGeometry,
  Float32BufferAttribute,
  SphereGeometry,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';

const postHeight = 1;
const postsPerSide = 4;
const railHeights = [0.5, 0.86];

const gold = new Color('#e9a13a');
const stone = new Color('#6e78c9');

/**
 * Gives each vertex the same colour, so that stone and gold parts can share one material after the
 * merge. It changes the geometry it is given. Each merged part needs this attribute, as
 * `mergeGeometries` refuses parts whose attributes differ.
 */
function painted(geometry: BufferGeometry, color: Color): BufferGeometry {
  const { count } = geometry.getAttribute('position');
  const colors = Array.from({ length: count }, () => color.toArray()).flat();
  geometry.setAttribute('color', new Float32BufferAttribute(colors, 3));
  return geometry;
}

/** Places of the posts from the corner on along one side, for all four sides. */
function listPosts(distance: number): [x: number, z: number][] {
  // With a distance of 9.26, index 5 is post 1 of side 1: `along` is 0.25 * 18.52 - 9.26 = -4.63,
  // and the place is [9.26, 4.63]. A side starts at its corner and leaves out the next one, which
  // is the first post of the following side, so no corner gets two posts.
  return Array.from({ length: 4 * postsPerSide }, (_, index) => {
    const along = ((index % postsPerSide) / postsPerSide) * 2 * distance - distance;
    const side = Math.floor(index / postsPerSide);
    const turns: [number, number][] = [
      [along, distance],
      [distance, -along],
      [-along, -distance],
      [-distance, along],
    ];
    return turns[side] ?? [0, 0];
  });
}

function createRailing(distance: number): BufferGeometry {
  const parts: BufferGeometry[] = [];
  for (let side = 0; side < 4; side += 1) {
    // The extra `thickness` takes a bar to the outer face of its neighbours, which closes the
    // corners.
    const bar = (height: number, thickness: number, y: number, color: Color) => {
      const box = new BoxGeometry(2 * distance + thickness, height, thickness);
      // The box is moved out first and then turned about the centre, which carries it to its side.
      // Turned first, all four would end up at the same z.
      parts.push(painted(box.translate(0, y, distance).rotateY((side * Math.PI) / 2), color));
    };
    bar(0.2, 0.5, 0.06, stone);
    for (const y of railHeights) bar(0.05, 0.05, y, gold);
  }
  for (const [x, z] of listPosts(distance)) {
    // A cylinder is centred on its origin, so half its height lifts its foot to 0.
    parts.push(
      painted(new CylinderGeometry(0.08, 0.12, postHeight, 10).translate(x, postHeight / 2, z), stone),
    );
    parts.push(painted(new CylinderGeometry(0.17, 0.1, 0.1, 10).translate(x, postHeight, z), gold));
  }
  const merged = mergeGeometries(parts);
  // The merged geometry has its own copy of the vertices, so the parts can go.
  for (const part of parts) part.dispose();
  return merged;
}

function createLanterns(posts: [number, number][]): BufferGeometry {
  const parts = posts.map(([x, z]) => new SphereGeometry(0.16, 10, 8).translate(x, postHeight + 0.2, z));
  const merged = mergeGeometries(parts);
  for (const part of parts) part.dispose();
  return merged;
}

/** A soft disc of light. */
function paintGlow(): CanvasTexture {
  const canvas = document.createElement('canvas');
  canvas.width = 64;
  canvas.height = 64;
  const brush = canvas.getContext('2d');
  const light = brush?.createRadialGradient(32, 32, 0, 32, 32, 32);
  // Without a 2D context the canvas stays transparent, and the halos are invisible.
  if (brush && light) {
    light.addColorStop(0, 'rgba(255, 214, 140, 0.9)');
    light.addColorStop(0.25, 'rgba(255, 170, 80, 0.35)');
    light.addColorStop(1, 'rgba(255, 140, 60, 0)');
    brush.fillStyle = light;
    brush.fillRect(0, 0, 64, 64);
  }
  return new CanvasTexture(canvas);
}

/** The shaft's rim with rails, and a lantern on every post. */
export function Railing({ distance }: { distance: number }) {
  const { glow, halos, lanterns, railing } = useMemo(() => {
    const posts = listPosts(distance);
    return {
      railing: createRailing(distance),
      lanterns: createLanterns(posts),
      halos: new Float32Array(posts.flatMap(([x, z]) => [x, postHeight + 0.2, z])),
      glow: paintGlow(),
    };
  }, [distance]);
  // Runs on unmount and also when a new `distance` has replaced the three objects, and then
  // disposes the old ones.
  useEffect(
    () => () => {
      railing.dispose();
      lanterns.dispose();
      glow.dispose();
    },
    [railing, lanterns, glow],
  );
  return (
    <>
      <mesh geometry={railing}>
        <meshStandardMaterial vertexColors roughness={0.5} />
      </mesh>
      <mesh geometry={lanterns}>
        <meshBasicMaterial color="#ffe2a6" />
      </mesh>
      <points>
        <bufferGeometry>
          <bufferAttribute attach="attributes-position" args={[halos, 3]} />
        </bufferGeometry>
        <pointsMaterial
          map={glow}
          size={2.4}
          transparent
          depthWrite={false}
          blending={AdditiveBlending}
          fog={false}
        />
      </points>
    </>
  );
}
