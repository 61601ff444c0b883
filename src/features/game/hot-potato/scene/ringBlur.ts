/*
 * A depth-aware blur for the post-processing chain. For each pixel the shader rebuilds the world
 * position from depth and the camera matrices, measures its distance from the vertical axis
 * through the origin, and widens the blur with that distance. Before drawing, update passes the
 * current camera and buffer size to syncCamera, which refreshes the uniforms.
 */
import { Effect, EffectAttribute } from 'postprocessing';
import { type Camera, Matrix4, Uniform, Vector2, type WebGLRenderer } from 'three';
import { hotPotatoSeatRadius } from '../ring.ts';

/**
 * With a softDistance of 3, a point 1.5 beyond sharpRadius has t = 0.5 and amount = 0.5, so its
 * near samples lie 0.5 * 7 * 0.42 = 1.47 pixels away and the far ones twice that. The weights are
 * 1.5 + 8 * 1 + 8 * 0.5 = 13.5, which is the divisor; change them together or the brightness
 * shifts.
 */
const shader = /* glsl */ `
uniform float sharpRadius;
uniform float softDistance;
uniform float blurStrength;
uniform vec2 texelSize;
uniform mat4 inverseProjectionMatrix;
uniform mat4 cameraMatrixWorld;

void mainImage(const in vec4 inputColor, const in vec2 uv, const in float depth, out vec4 outputColor) {
  vec4 view = inverseProjectionMatrix * vec4(2.0 * uv - 1.0, 2.0 * depth - 1.0, 1.0);
  vec4 world = cameraMatrixWorld * vec4(view.xyz / view.w, 1.0);
  float excess = max(0.0, length(world.xz) - sharpRadius);
  float t = clamp(excess / max(softDistance, 0.001), 0.0, 1.0);
  float amount = t * t * (3.0 - 2.0 * t);
  outputColor = inputColor;
  if (amount < 0.006) return;

  vec2 reach = texelSize * amount * blurStrength * 0.42;
  vec3 sum = 1.5 * inputColor.rgb;
  for (int k = 0; k < 8; k++) {
    float angle = float(k) * 0.78539816;
    vec2 direction = vec2(cos(angle), sin(angle));
    sum += texture2D(inputBuffer, uv + direction * reach).rgb;
    sum += 0.5 * texture2D(inputBuffer, uv + 2.0 * direction * reach).rgb;
  }
  outputColor.rgb = sum / 13.5;
}
`;

const bufferSize = new Vector2();

/** Keeps the ring of players sharp and blurs what lies further from its middle. */
export class RadialRingBlurEffect extends Effect {
  readonly #texelSize = new Vector2(1, 1);
  readonly #inverseProjection = new Matrix4();
  readonly #cameraWorld = new Matrix4();
  #camera: Camera | null = null;

  constructor() {
    super('RadialRingBlurEffect', shader, {
      attributes: EffectAttribute.DEPTH | EffectAttribute.CONVOLUTION,
      uniforms: new Map<string, Uniform<unknown>>([
        ['sharpRadius', new Uniform(hotPotatoSeatRadius + 0.5)],
        ['softDistance', new Uniform(3)],
        ['blurStrength', new Uniform(7)],
      ]),
    });
    // The uniforms hold the very objects of the private fields, so these must be changed in place;
    // a new object would not reach the shader.
    this.uniforms.set('texelSize', new Uniform(this.#texelSize));
    this.uniforms.set('inverseProjectionMatrix', new Uniform(this.#inverseProjection));
    this.uniforms.set('cameraMatrixWorld', new Uniform(this.#cameraWorld));
  }

  override set mainCamera(camera: Camera) {
    this.#camera = camera;
  }

  /** `width` and `height` are those of the drawing buffer. */
  syncCamera(camera: Camera, width: number, height: number) {
    this.#inverseProjection.copy(camera.projectionMatrixInverse);
    this.#cameraWorld.copy(camera.matrixWorld);
    // The lower bound of 1 avoids a division by zero while the buffer has no size.
    this.#texelSize.set(1 / Math.max(1, width), 1 / Math.max(1, height));
  }

  override update(renderer: WebGLRenderer) {
    const { x, y } = renderer.getDrawingBufferSize(bufferSize);
    if (this.#camera) this.syncCamera(this.#camera, x, y);
  }
}
