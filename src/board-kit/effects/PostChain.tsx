import { useFrame, useThree } from '@react-three/fiber';
import { type Effect, EffectComposer, EffectPass, type Pass, RenderPass } from 'postprocessing';
import { useEffect, useRef } from 'react';
import { type Camera, HalfFloatType, type Scene } from 'three';

interface PostChainProps {
  /** Returns new effects in the order in which they apply; must be the same function in every render. */
  createEffects: () => Effect[];
  /** Like `createEffects`, for shadows that are added to the scene before all effects. */
  createOcclusion?: (scene: Scene, camera: Camera) => Pass;
}

/** Renders the scene through effects, in place of react-three-fiber. */
export function PostChain({ createEffects, createOcclusion }: PostChainProps) {
  const { gl, scene, camera, size, viewport } = useThree();
  const chain = useRef<EffectComposer>(null);

  useEffect(() => {
    const composer = new EffectComposer(gl, { frameBufferType: HalfFloatType });
    composer.addPass(new RenderPass(scene, camera));
    if (createOcclusion) composer.addPass(createOcclusion(scene, camera));
    composer.addPass(new EffectPass(camera, ...createEffects()));
    chain.current = composer;
    return () => composer.dispose();
  }, [gl, scene, camera, createEffects, createOcclusion]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the renderer's size follows the pixel ratio too
  useEffect(() => chain.current?.setSize(size.width, size.height), [size, viewport.dpr, createEffects]);

  // Positive priorities stop react-three-fiber from rendering the scene itself.
  useFrame((_, seconds) => chain.current?.render(seconds), 1);
  return null;
}
