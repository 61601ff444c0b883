import type { RootState } from '@react-three/fiber';
import { type Object3D, WebGLRenderTarget } from 'three';

/**
 * Renders hidden effects once, so that their shaders and textures are ready when they are first shown. Call it in a
 * frame callback; the frame itself is rendered afterwards.
 */
export function prewarmEffectRender(
  { gl, scene, camera }: RootState,
  effects: Object3D,
  hasPostEffects: boolean,
) {
  const hidden: Object3D[] = [];
  const culled: Object3D[] = [];
  effects.traverse((part) => {
    if (!part.visible) hidden.push(part);
    if (part.frustumCulled) culled.push(part);
    part.visible = true;
    part.frustumCulled = false;
  });
  const target = gl.getRenderTarget();
  // Shaders for the screen differ from those for the input of post effects.
  const small = hasPostEffects ? new WebGLRenderTarget(1, 1) : null;
  try {
    gl.setRenderTarget(small);
    gl.render(scene, camera);
  } finally {
    gl.setRenderTarget(target);
    small?.dispose();
    for (const part of hidden) part.visible = false;
    for (const part of culled) part.frustumCulled = true;
  }
}
