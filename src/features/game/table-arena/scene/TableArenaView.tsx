/*
 * Sets up the canvas for the chosen graphics quality and keeps the state that must outlive a
 * rebuild of it. The canvas is keyed by quality, so a change of quality discards the scene and
 * creates another; `firstQuality` tells that scene that it is not new. Healing effects are
 * collected here from item uses and removed when they report their end. The `prepareEffects`
 * reference links the scene, which fills it, with SceneReadySignal, which receives it.
 */
import { Canvas, type RootState } from '@react-three/fiber';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { SceneReadySignal } from '#board-kit/loading/SceneReadySignal.tsx';
import { skinModelUrl } from '#board-kit/rig/skinModels.ts';
import { getGraphicsProfile } from '#core/settings/graphics.ts';
import { skinIdOfItem } from '#rules/characterSkins.ts';
import { type Healing, HealingEffect } from './HealingEffect.tsx';
import { tableArenaModelUrls } from './models.ts';
import { TableArenaScene, type TableArenaSceneProps } from './TableArenaScene.tsx';

interface TableArenaViewProps extends TableArenaSceneProps {
  /** Further components that need the scene's camera, such as the projection of the names. */
  children?: ReactNode;
}

/** The 3D view of the table; fills its parent element. */
export function TableArenaView({ children, ...props }: TableArenaViewProps) {
  const { quality, state } = props;
  const { players, lastItemUse } = state;
  const { dpr, performanceMin, shadows } = getGraphicsProfile(quality);
  const prepareEffects = useRef<((frame: RootState) => boolean) | null>(null);
  const [firstQuality, setFirstQuality] = useState<typeof quality | null>(quality);
  // Setting state during rendering makes React repeat this component before its children, so the
  // rebuilt scene gets `isNew` false from its first render. The null is final: going back to the
  // first quality is a rebuild too.
  if (firstQuality && firstQuality !== quality) setFirstQuality(null);

  const [healings, setHealings] = useState<Healing[]>([]);
  // The sequence number tells two uses apart, and the key also names the healing in the list.
  const itemKey = lastItemUse && `${lastItemUse.sequence}:${lastItemUse.itemId}`;
  const healed = lastItemUse?.kind === 'life' && players.find(({ id }) => id === lastItemUse.playerId);
  const healedSeat = healed ? healed.seat : null;
  // A life used before the view was opened is not shown.
  const seenItemKey = useRef(itemKey);
  useEffect(() => {
    if (seenItemKey.current === itemKey) return;
    // Marked before the kind is checked, so other items count as seen too and a later change of
    // `healedSeat` cannot start a healing for an old use.
    seenItemKey.current = itemKey;
    if (!itemKey || !healedSeat) return;
    const healing = { key: itemKey, seat: healedSeat, startedAt: performance.now() };
    // Appended rather than replaced, so a second healing can start while the first still runs.
    setHealings((current) => [...current, healing]);
  }, [itemKey, healedSeat]);

  const ownSeat = players.find(({ id }) => id === props.currentUserId)?.seat;
  const skins = players.map(({ skinItemId }) => skinModelUrl(skinIdOfItem(skinItemId)));
  return (
    <Canvas
      key={quality}
      className="bg-[#010104]"
      shadows={shadows && 'percentage'}
      dpr={dpr}
      performance={{ min: performanceMin }}
      gl={{ antialias: false, stencil: false, powerPreference: 'high-performance' }}
      camera={{ fov: 90, near: 0.1, far: 120, position: [0, 1.3, 1] }}
    >
      <TableArenaScene {...props} isNew={firstQuality !== null} prepareEffects={prepareEffects} />
      {healings.map((healing) => (
        <HealingEffect
          key={healing.key}
          healing={healing}
          isOwn={healing.seat === ownSeat}
          onEnd={(ended) => setHealings((current) => current.filter(({ key }) => key !== ended))}
        />
      ))}
      {children}
      <SceneReadySignal
        modelUrls={[...tableArenaModelUrls, ...skins]}
        quality={quality}
        prepareEffects={prepareEffects}
      />
    </Canvas>
  );
}
