import { Color, ShaderMaterial } from 'three';

/** A runner's shadow with a ring in his colour, on a square of 1.3 units. */
export const footMarkMaterial = (color: string) =>
  new ShaderMaterial({
    uniforms: { color: { value: new Color(color) } },
    transparent: true,
    depthWrite: false,
    toneMapped: false,
    vertexShader: /* glsl */ `
      varying vec2 place;
      void main() {
        place = (uv - 0.5) * 1.3;
        gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
      }`,
    fragmentShader: /* glsl */ `
      uniform vec3 color;
      varying vec2 place;
      void main() {
        float radius = length(place);
        float ring = smoothstep(0.36, 0.39, radius) * (1.0 - smoothstep(0.43, 0.46, radius));
        float halo = 0.35 * smoothstep(0.65, 0.42, radius) * step(0.4, radius);
        float shadow = 0.75 * smoothstep(0.42, 0.05, radius);
        float light = max(ring, halo);
        gl_FragColor = vec4(color * light, max(light, shadow));
        #include <colorspace_fragment>
      }`,
    premultipliedAlpha: true,
  });
