/*
 * Adds lights and a chain of screen effects according to the graphics profile; with effects off,
 * neither is present.
 */
import { ToneMappingEffect, ToneMappingMode } from 'postprocessing';
import { PostChain } from '#board-kit/effects/PostChain.tsx';
import type { GraphicsProfile } from '#core/settings/graphics.ts';
import { TableArenaRetroCrt } from './retroCrt.ts';

const createRetro = () => [new TableArenaRetroCrt()];
/**
 * Tone mapping comes first, so the retro effect works on its result. As constants of the module,
 * both creators stay the same function across renders.
 */
const createFilmic = () => [
  new ToneMappingEffect({ mode: ToneMappingMode.ACES_FILMIC }),
  new TableArenaRetroCrt(),
];

/** The retro picture, and the light that it needs to show faces in the dark. */
export function TableArenaPostEffects({ postFx }: Pick<GraphicsProfile, 'postFx'>) {
  if (postFx === 'off') return null;
  const isFull = postFx === 'full';
  return (
    <>
      <hemisphereLight args={['#ffd6b0', '#1a100c', isFull ? 0.7 : 0.5]} />
      {isFull && <pointLight position={[0, 1.35, 0]} args={['#ffc48a', 1.5, 6, 1.15]} />}
      <PostChain createEffects={isFull ? createFilmic : createRetro} />
    </>
  );
}
