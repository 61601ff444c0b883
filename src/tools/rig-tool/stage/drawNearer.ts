import type { Material } from 'three';

/** Draws a material a little nearer than the surface it lies on, by a part of the depth range. */
export function drawNearer<Kind extends Material>(material: Kind, depth: number): Kind {
  material.onBeforeCompile = (shader) => {
    shader.vertexShader = shader.vertexShader.replace(
      '#include <project_vertex>',
      `#include <project_vertex>\ngl_Position.z -= ${depth.toFixed(6)} * gl_Position.w;`,
    );
  };
  // Materials with different depths must not share a program.
  material.customProgramCacheKey = () => `nearer ${depth}`;
  return material;
}
