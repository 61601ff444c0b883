declare module 'n8ao' {
  import { Pass } from 'postprocessing';
  import type { Camera, Color, Scene } from 'three';

  /** The settings that the games use. */
  interface AmbientOcclusionSettings {
    /** In units of the scene. */
    aoRadius: number;
    distanceFalloff: number;
    intensity: number;
    color: Color;
    halfRes: boolean;
    /** Renders transparent objects once more, without shadows. */
    transparencyAware: boolean;
    /** False when another pass follows. */
    gammaCorrection: boolean;
  }

  export class N8AOPostPass extends Pass {
    constructor(scene: Scene, camera: Camera, width?: number, height?: number);
    readonly configuration: AmbientOcclusionSettings;
    setQualityMode(mode: 'Performance' | 'Low' | 'Medium' | 'High' | 'Ultra'): void;
  }
}
