/*
 * A postprocessing effect that replaces the rendered picture with a coarse, darkened one. The
 * shader first snaps the place it samples to a grid, then reduces the colours and darkens corners
 * and lines; every frame, the size of the drawing buffer is passed on to it.
 */
import { BlendFunction, Effect } from 'postprocessing';
import { Uniform, Vector2, type WebGLRenderer } from 'three';

/**
 * Colours are reduced in gamma space and then turned back to linear. With a depth of 22, an
 * encoded 0.5 becomes 11 plus a dither from -0.5 to 0.4375, so neighbouring pixels get 10/22 or
 * 11/22.
 */
const shader = /* glsl */ `
uniform vec2 resolution;
uniform float colorDepth;
uniform float scanlineIntensity;
uniform float scanlineDensity;
uniform float vignetteIntensity;
uniform float exposure;

const float pixelation = 0.75;

void mainUv(inout vec2 uv) {
  vec2 pixels = max(resolution * pixelation, vec2(8.0));
  uv = (floor(uv * pixels) + 0.5) / pixels;
}

void mainImage(const in vec4 inputColor, const in vec2 uv, out vec4 outputColor) {
  vec3 color = pow(max(inputColor.rgb * exposure, 0.0), vec3(0.45454545));

  vec2 cell = mod(floor(vUv * max(resolution, vec2(1.0))), 4.0) + 1.0;
  float dither = mod(cell.x * cell.y, 16.0) / 16.0 - 0.5;
  float depth = max(colorDepth, 1.0);
  color = clamp(floor(color * depth + dither) / depth, 0.0, 1.0);
  color = pow(color, vec3(2.2));

  float edge = 2.0 * distance(vUv, vec2(0.5));
  float inside = smoothstep(0.0, 1.0, (edge - 1.42) / (1.42 * 0.4 - 1.42));
  color *= 1.0 - vignetteIntensity + vignetteIntensity * inside;

  float line = sin(vUv.y * max(resolution.y, 1.0) * scanlineDensity);
  color *= 1.0 - (0.5 * line + 0.5) * scanlineIntensity;
  outputColor = vec4(color, inputColor.a);
}
`;

const bufferSize = new Vector2();

/** Picture of an old tube television: coarse pixels, few dithered colours, scan lines and dark corners. */
export class TableArenaRetroCrt extends Effect {
  /**
   * The uniform holds this same vector, so changing it in place is enough to reach the shader.
   */
  readonly #resolution = new Vector2(1280, 720);

  constructor() {
    super('TableArenaRetroCrt', shader, {
      blendFunction: BlendFunction.SET,
      uniforms: new Map<string, Uniform<unknown>>([
        ['colorDepth', new Uniform(22)],
        ['scanlineIntensity', new Uniform(0.3)],
        ['scanlineDensity', new Uniform(0.6)],
        ['vignetteIntensity', new Uniform(1)],
        ['exposure', new Uniform(1.55)],
      ]),
    });
    this.uniforms.set('resolution', new Uniform(this.#resolution));
  }

  override setSize(width: number, height: number) {
    this.#resolution.set(width, height);
  }

  override update(renderer: WebGLRenderer) {
    const { x, y } = renderer.getDrawingBufferSize(bufferSize);
    // Tiny sizes are skipped and the last resolution stays.
    if (x > 8 && y > 8) this.setSize(x, y);
  }
}
