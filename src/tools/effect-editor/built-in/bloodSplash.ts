/*
 * Converts the textured meshes of a glTF model into the layers of an effect document. Each mesh
 * gives its layer a place, a width and a turn, while the keys come from sampling the splash curve
 * at the configured stops. Textures become PNG data URLs under generated ids, so the document
 * carries its own pictures.
 */
import { Box3, Euler, MathUtils, Mesh, Quaternion, type Texture, Vector3 } from 'three';
import { bloodSplashConfig, bloodSplashCurve } from '#board-kit/effects/bloodSplash.ts';
import {
  type EffectDocument,
  type EffectLayer,
  effectFacingAxes,
  effectPlaybackRules,
  effectPoseDefaults,
} from '#board-kit/effects/effectDocument.ts';
import { MediaGltfLoader } from '#board-kit/loading/modelLoading.ts';
import { pictureAspect, textureOf } from '#board-kit/materials/textureSlots.ts';
import { makeCanvas } from '#media/svgPicture.ts';

const { url, durationMs, stops, tint } = bloodSplashConfig;
/** The model's quads lie in their XZ plane, layers in their XY plane. */
const standUp = new Quaternion().setFromEuler(new Euler(-Math.PI / 2, 0, 0));

/** To 5 decimals, without negative zeros, which JSON cannot store. */
const rounded = (value: number) => Math.round(value * 100_000) / 100_000 + 0;

function toPngUrl(texture: Texture): string {
  const picture = texture.image;
  if (!(picture instanceof HTMLImageElement || picture instanceof ImageBitmap)) {
    throw new Error('The texture has no picture');
  }
  const { canvas, context } = makeCanvas(picture.width, picture.height);
  context.drawImage(picture, 0, 0);
  return canvas.toDataURL('image/png');
}

function toLayer(mesh: Mesh, image: string, aspect: number): EffectLayer {
  // The geometry is measured in a fresh mesh without a transform, so size and center are local.
  // The world matrix and scale are applied afterwards; measuring the placed mesh would count them
  // twice.
  const box = new Box3().setFromObject(new Mesh(mesh.geometry));
  const size = box.getSize(new Vector3());
  const center = box.getCenter(new Vector3()).applyMatrix4(mesh.matrixWorld);
  const width = size.x * mesh.getWorldScale(new Vector3()).x;
  // The right-hand factor acts first: the quad is stood up in its own space, then turned as the
  // mesh is in the world.
  const turn = new Euler().setFromQuaternion(mesh.getWorldQuaternion(new Quaternion()).multiply(standUp));
  const rotations = {
    rotationX: rounded(MathUtils.radToDeg(turn.x)),
    rotationY: rounded(MathUtils.radToDeg(turn.y)),
    rotation: rounded(MathUtils.radToDeg(turn.z)),
  };
  return {
    name: mesh.name,
    image,
    columns: 1,
    rows: 1,
    color: tint,
    blend: 'normal',
    facingAxes: [...effectFacingAxes],
    autoKey: [],
    base: { ...effectPoseDefaults, scaleY: (size.z / size.x) * aspect },
    frames: stops.map((stop) => {
      // The curve is read at the rounded time, so the values belong exactly to the ms stored in
      // the key.
      const ms = Math.round(stop * durationMs);
      const { scale, opacity } = bloodSplashCurve(ms);
      // The center is scaled together with the width, so the layers spread out from the model's
      // origin instead of each growing in place.
      return {
        ms,
        x: rounded(center.x * scale),
        y: rounded(center.y * scale),
        z: rounded(center.z * scale),
        size: rounded(width * scale),
        opacity,
        ...rotations,
      };
    }),
  };
}

/** The splash of the table arena, which the game plays from a model, as an effect document. */
export async function loadTableArenaBloodClip(): Promise<EffectDocument> {
  const { scene } = await new MediaGltfLoader().loadAsync(url);
  // toLayer reads matrixWorld directly, and nothing has rendered the scene yet to bring it up to
  // date.
  scene.updateMatrixWorld(true);
  const textures: Texture[] = [];
  const images: Record<string, string> = {};
  const layers: EffectLayer[] = [];
  scene.traverse((mesh) => {
    if (!(mesh instanceof Mesh)) return;
    // A mesh may have one material or an array of them; the first one decides.
    const texture = textureOf([mesh.material].flat()[0], 'map');
    if (!texture) return;
    // The index in this list names the picture. A second mesh with the first texture gets
    // "texture-0" again, and the PNG is not encoded anew.
    if (!textures.includes(texture)) textures.push(texture);
    const image = `texture-${textures.indexOf(texture)}`;
    images[image] ??= toPngUrl(texture);
    layers.push(toLayer(mesh, image, pictureAspect(texture) ?? 1));
  });
  if (layers.length === 0) throw new Error('مدل افکت لایهٔ تصویری ندارد.');
  return {
    format: 'nuvaro.effect.v3',
    space: '3d',
    id: 'blood-splash',
    name: 'پاشش خون',
    game: 'table_arena',
    trigger: 'On hit at the target position.',
    playback: effectPlaybackRules,
    durationMs,
    images,
    layers,
  };
}
