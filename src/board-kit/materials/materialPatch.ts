/*
 * Installs shader patches on three.js materials through their compile, render and cache-key hooks.
 * The setters write a setting to the extras, then refreshMaterialPatch derives a plan from them
 * and stores it in the material's patch, where the hooks read it whenever they run. Compiling
 * connects the patch's uniform objects to the shader, and each draw changes their values in place,
 * so time and body size need no new shader.
 */
import { type BufferGeometry, type Material, type Texture, Vector3 } from 'three';
import {
  type PatchPlan,
  planPatch,
  readSway,
  readTextureAnimation,
  type TextureAnimationPreset,
  writeCameraFacingSlot,
  writeTextureAnimation,
} from './materialExtras.ts';
import { injectUvAnimation, projectCoordinates } from './patchShader.ts';
import { canPatchTextureSlot, pictureAspect, textureOf } from './textureSlots.ts';

const animationPeriodMs = 4000;
/** Fraction of the texture's height that covers the body's height. */
const shownHeight = 0.9;

export interface PatchUniforms {
  projectionCenter: { value: Vector3 };
  projectionHeight: { value: number };
  /** Cycles from 0 to 1. */
  textureTime: { value: number };
}

interface Patch {
  plan: PatchPlan;
  uniforms: PatchUniforms;
  /** By slot: scale in x and y, and the current sway. */
  projections: Map<string, { value: Vector3 }>;
}

/**
 * Weak keys let a material be collected together with its patch.
 */
const patches = new WeakMap<Material, Patch>();

const isFlipped = (texture: Texture | null) => texture?.flipY === true;

/**
 * The key must name whatever changes the generated code. An unflipped map with a wave gives
 * "|camera-facing:|texture-animation:map:wave:false". The flip appears just for animations, where
 * it is a constant in the shader; projections take it from a uniform.
 */
function cacheKeyOf(material: Material, { projected, animated }: PatchPlan): string {
  const presets = animated.map(
    ({ slot, preset }) => `${slot}:${preset}:${isFlipped(textureOf(material, slot))}`,
  );
  return `|camera-facing:${projected.join(',')}|texture-animation:${presets.join(',')}`;
}

/** Triangle wave between both sides. */
function swayAt(material: Material, slot: string, seconds: number): number {
  // Any preset set for the slot, even "none", stops the sway.
  const sway = readTextureAnimation(material, slot) ? null : readSway(material, slot);
  if (!sway) return 0;
  const phase = (seconds % sway.period) / sway.period;
  // With amplitude 0.1 and period 3, the offset is -0.1 at 0 s, 0 at 0.75 s and 0.1 at 1.5 s, then
  // it returns.
  return sway.amplitude * (1 - 4 * Math.abs(phase - 0.5));
}

function updateUniforms(material: Material, patch: Patch, geometry: BufferGeometry) {
  const { plan, uniforms, projections } = patch;
  const now = Date.now();
  // The remainder is taken here in double precision, because a full timestamp would be too coarse
  // as a shader float. The shared clock keeps materials in step.
  uniforms.textureTime.value = (now % animationPeriodMs) / animationPeriodMs;
  if (plan.projected.length === 0) return;
  if (!geometry.boundingBox) geometry.computeBoundingBox();
  const box = geometry.boundingBox;
  if (!box) return;
  box.getCenter(uniforms.projectionCenter.value);
  // A flat body still gets a height above zero to divide by.
  uniforms.projectionHeight.value = Math.max(box.max.y - box.min.y, 0.0001);
  for (const slot of plan.projected) {
    const texture = textureOf(material, slot);
    // A picture twice as wide as high gives 0.9 / 2 = 0.45, which keeps its proportions on the
    // body. Without a known size it is treated as square.
    const scaleX = shownHeight / (pictureAspect(texture) ?? 1);
    // In an unflipped texture v grows downwards in the picture, so the sign is reversed to show it
    // upright.
    const scaleY = isFlipped(texture) ? shownHeight : -shownHeight;
    projections.get(slot)?.value.set(scaleX, scaleY, swayAt(material, slot, now / 1000));
  }
}

/** Adds the patch to the material's shader; hooks that it already has still run. */
function patchMaterialShader(material: Material): Patch {
  const patch: Patch = {
    plan: { projected: [], animated: [] },
    uniforms: {
      projectionCenter: { value: new Vector3() },
      projectionHeight: { value: 1 },
      textureTime: { value: 0 },
    },
    projections: new Map(),
  };
  // The default key in three.js is the text of onBeforeCompile, so it is read before that hook is
  // replaced. The existing hooks are kept here too, so the new ones can call them without calling
  // themselves.
  const ownKey = material.customProgramCacheKey();
  const ownCompile = material.onBeforeCompile.bind(material);
  const ownRender = material.onBeforeRender.bind(material);

  material.customProgramCacheKey = () => ownKey + cacheKeyOf(material, patch.plan);
  material.onBeforeRender = (renderer, scene, camera, geometry, object, group) => {
    ownRender(renderer, scene, camera, geometry, object, group);
    updateUniforms(material, patch, geometry);
  };
  material.onBeforeCompile = (shader, renderer) => {
    ownCompile(shader, renderer);
    const { projected, animated } = patch.plan;
    if (animated.length > 0) {
      // The uniform object itself is handed over, not its value, so updateUniforms reaches the
      // compiled shader.
      shader.uniforms.textureTime = patch.uniforms.textureTime;
      const slots = animated.map((slot) => ({
        ...slot,
        isFlipped: isFlipped(textureOf(material, slot.slot)),
      }));
      shader.fragmentShader = injectUvAnimation(shader.fragmentShader, slots);
    }
    if (projected.length > 0) {
      const { projectionCenter, projectionHeight } = patch.uniforms;
      Object.assign(shader.uniforms, { projectionCenter, projectionHeight });
      for (const slot of projected) {
        // A recompilation reuses the slot's object, so that updateUniforms and the shader keep
        // pointing to the same one.
        const projection = patch.projections.get(slot) ?? { value: new Vector3() };
        patch.projections.set(slot, projection);
        shader.uniforms[`${slot}Projection`] = projection;
      }
      shader.vertexShader = projectCoordinates(shader.vertexShader, projected);
    }
  };
  patches.set(material, patch);
  return patch;
}

/** Updates the material's shader after a change of its extras. */
export function refreshMaterialPatch(material: Material, plan = planPatch(material)) {
  const known = patches.get(material);
  // A material without requests stays unhooked. One that was patched before goes on even with an
  // empty plan, so its old effect is compiled out.
  if (!known && plan.projected.length + plan.animated.length === 0) return;
  // Must be read before the new plan is stored, because the key function looks at the current
  // plan.
  const oldKey = known && material.customProgramCacheKey();
  const patch = known ?? patchMaterialShader(material);
  patch.plan = plan;
  // Disposing releases the programs of the old key; three.js builds what it needs at the next
  // draw.
  if (known && material.customProgramCacheKey() !== oldKey) material.dispose();
  material.needsUpdate = true;
}

/**
 * In three.js a clone receives the extras but not hooks assigned to the instance, so the patch is
 * installed anew from the copied extras.
 */
export function cloneMaterialWithPatch<Kind extends Material>(material: Kind): Kind {
  const clone = material.clone();
  refreshMaterialPatch(clone);
  return clone;
}

/**
 * The extras come first because the refresh derives its plan from them. A slot without a texture
 * is ignored and its setting is not stored.
 */
export function setCameraFacingSlot(material: Material, slot: string, isFacing: boolean) {
  if (!canPatchTextureSlot(material, slot)) return;
  writeCameraFacingSlot(material, slot, isFacing);
  refreshMaterialPatch(material);
}

export function setTextureAnimationPreset(material: Material, slot: string, preset: TextureAnimationPreset) {
  if (!canPatchTextureSlot(material, slot)) return;
  writeTextureAnimation(material, slot, preset);
  refreshMaterialPatch(material);
}
