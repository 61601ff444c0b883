/*
 * Writes a scene and its clips as one GLB blob, shrinking the clips once three's exporter is done.
 */
import type { AnimationClip, Object3D } from 'three';
import { GLTFExporter } from 'three/addons/exporters/GLTFExporter.js';
import { packClips } from './packClips.ts';

export const glbType = 'model/gltf-binary';

export async function encodeGlb(root: Object3D, animations: AnimationClip[]): Promise<Blob> {
  // Hidden nodes are written too; trs stores position, rotation and scale instead of a matrix,
  // which glTF demands of animated nodes.
  const bytes = await new GLTFExporter().parseAsync(root, {
    binary: true,
    onlyVisible: false,
    trs: true,
    animations,
  });
  return new Blob([packClips(bytes as ArrayBuffer)], { type: glbType });
}
