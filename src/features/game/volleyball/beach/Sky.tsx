/*
 * Draws the sky as a large sphere seen from inside, coloured by the height of the view, with a
 * ring of clouds before it. The clouds are built once as a single merged geometry, with their
 * shading stored in the vertices. Render order puts sky first, then clouds, then the rest of the
 * scene.
 */
import { useEffect, useMemo } from 'react';
import { BackSide, Color, Matrix4, ShaderMaterial, SphereGeometry } from 'three';
import { createRandom } from '#rules/random.ts';
import { merge, paint } from './paint.ts';

const skyColor = '#a6e4fc';
export const horizonColor = '#d9f3fb';

const vertexShader = /* glsl */ `
  varying vec3 direction;
  void main() {
    direction = normalize(position);
    gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
  }
`;

/**
 * Height is the sine of the angle above the horizon: the middle colour is reached at about 10
 * degrees, the zenith colour at about 49. The direction is normalized again because blending
 * between vertices shortens it.
 */
const fragmentShader = /* glsl */ `
  uniform vec3 horizon;
  uniform vec3 middle;
  uniform vec3 zenith;
  varying vec3 direction;
  void main() {
    float height = normalize(direction).y;
    vec3 color = mix(horizon, middle, smoothstep(0.0, 0.18, height));
    color = mix(color, zenith, smoothstep(0.15, 0.75, height));
    gl_FragColor = vec4(color, 1.0);
    #include <colorspace_fragment>
  }
`;

/** Fat, flat clouds all around, above the horizon. */
function createClouds() {
  const random = createRandom(11);
  const puffs = Array.from({ length: 11 }, (_, cloud) => {
    // Each cloud has its own eleventh of the circle and moves within the first half of it, so that
    // the centres keep apart.
    const angle = ((cloud + 0.5 * random()) / 11) * 2 * Math.PI;
    const height = 17 + random() * 20;
    const size = 3.2 + random() * 3;
    return Array.from({ length: 4 }, (_, puff) => {
      // The two middle puffs are big and the outer two small, which gives a cloud its rounded
      // outline.
      const radius = size * (puff === 1 || puff === 2 ? 0.85 + 0.3 * random() : 0.55);
      // Works from the last factor to the first: the puff is flattened, moved out to 88 units and
      // up, then turned to its cloud's angle.
      const place = new Matrix4()
        .makeRotationY(angle)
        .multiply(new Matrix4().makeTranslation((puff - 1.5) * size * 0.95, height + radius * 0.35, 88))
        .multiply(new Matrix4().makeScale(1.25, 0.62, 1));
      const shape = paint(new SphereGeometry(radius, 12, 8), '#ffffff', place, false);
      const position = shape.getAttribute('position');
      const colors = shape.getAttribute('color');
      const color = new Color();
      for (let vertex = 0; vertex < position.count; vertex += 1) {
        // Blue-grey below, white above. For size 4 at height 20 the blend runs from 18.8 up to
        // 22.4, over the whole cloud and not puff by puff.
        const part = Math.min(1, Math.max(0, (position.getY(vertex) - height + size * 0.3) / (size * 0.9)));
        color.lerpColors(new Color('#c3e2f4'), new Color('#ffffff'), part);
        colors.setXYZ(vertex, color.r, color.g, color.b);
      }
      return shape;
    });
  });
  return merge(puffs.flat());
}

export function Sky() {
  const material = useMemo(
    () =>
      new ShaderMaterial({
        vertexShader,
        fragmentShader,
        side: BackSide,
        depthWrite: false,
        uniforms: {
          horizon: { value: new Color(horizonColor) },
          middle: { value: new Color(skyColor) },
          zenith: { value: new Color('#3fa4e6') },
        },
      }),
    [],
  );
  const clouds = useMemo(createClouds, []);
  useEffect(
    () => () => {
      material.dispose();
      clouds.dispose();
    },
    [material, clouds],
  );
  return (
    <>
      <mesh material={material} renderOrder={-2}>
        <sphereGeometry args={[125, 24, 16]} />
      </mesh>
      <mesh geometry={clouds} renderOrder={-1}>
        <meshBasicMaterial vertexColors fog={false} toneMapped={false} />
      </mesh>
    </>
  );
}
