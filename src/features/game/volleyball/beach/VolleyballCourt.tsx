/*
 * Puts together the whole scene inside the canvas: light, fog, sky, sea, sand, net and scenery,
 * and the parts that follow the ball. It waits for the sand picture before it renders anything.
 * Static shapes are built once and disposed of at the end; the moving parts share `playback` and
 * read it for themselves in each frame. Background and fog have the sky's horizon colour, so that
 * far things fade into it.
 */
import { type RefObject, use, useEffect, useMemo } from 'react';
import { CanvasTexture, RepeatWrapping, SRGBColorSpace } from 'three';
import type { SnapshotBuffer } from '#board-kit/realtime/snapshotBuffer.ts';
import type { GraphicsProfile } from '#core/settings/graphics.ts';
import { loadImageCanvas } from '#media/assetManager.ts';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { OwnRunner } from '../ownRunner.ts';
import { teamColors } from '../volleyballGame.ts';
import { Ball } from './Ball.tsx';
import { BallOutline } from './BallOutline.tsx';
import { BallTrail } from './BallTrail.tsx';
import { LandingMark } from './LandingMark.tsx';
import { createLines, createNet } from './net.ts';
import { RunArrow } from './RunArrow.tsx';
import { SandBurst } from './SandBurst.tsx';
import { Sea } from './Sea.tsx';
import { horizonColor, Sky } from './Sky.tsx';
import { createScenery } from './scenery.ts';
import { createSand } from './shore.ts';

const sandUrl = gameMediaUrl('src/features/game/volleyball/download/images/sand.jpg');

/**
 * Outside the component, because a component that suspends on its first render loses its state and
 * would start a new load each time.
 */
let sandPicture: Promise<HTMLCanvasElement> | null = null;

/** The same promise at each call, as `use` needs it; a failed one is forgotten. */
function loadSandPicture() {
  sandPicture ??= loadImageCanvas(sandUrl).catch((error: unknown) => {
    sandPicture = null;
    // Thrown again so that the waiting component learns of the failure, while the cleared variable
    // lets a later call load anew.
    throw error;
  });
  return sandPicture;
}

interface VolleyballCourtProps extends Pick<GraphicsProfile, 'shadows' | 'shadowMapSize'> {
  playback: SnapshotBuffer;
  own: OwnRunner;
  /** UUID of the user; null for spectators. */
  playerId: UserId | null;
  /**
   * An element of the page above the canvas, moved by `BallOutline`.
   */
  ballOutline: RefObject<HTMLElement | null>;
  /**
   * The touched element is also outside the canvas; `BallOutline` masks it where the ball is
   * behind it.
   */
  controls: RefObject<HTMLElement | null>;
}

/** The court on a beach between two seas. */
export function VolleyballCourt({
  playback,
  own,
  playerId,
  ballOutline,
  controls,
  shadows,
  shadowMapSize,
}: VolleyballCourtProps) {
  // Suspends until the picture is there, so the code below can rely on a loaded canvas.
  const picture = use(loadSandPicture());
  const sandTexture = useMemo(() => {
    const texture = new CanvasTexture(picture);
    // Without repeat wrapping, the 12 by 8 tiles set below would show one picture with its edge
    // pixels stretched over the rest.
    texture.wrapS = RepeatWrapping;
    texture.wrapT = RepeatWrapping;
    texture.repeat.set(12, 8);
    // The picture holds sRGB colours; marked so, they are converted before the light is worked
    // out.
    texture.colorSpace = SRGBColorSpace;
    texture.anisotropy = 4;
    return texture;
  }, [picture]);
  // The empty list of dependencies matters: building these again at a render would also dispose of
  // the ones in use.
  const shapes = useMemo(
    () => ({
      sand: createSand(),
      lines: createLines(teamColors),
      net: createNet(),
      scenery: createScenery(),
    }),
    [],
  );
  useEffect(() => () => sandTexture.dispose(), [sandTexture]);
  useEffect(
    () => () => {
      // Goes over whatever the object holds, so a shape added above is disposed of too.
      for (const shape of Object.values(shapes)) shape.dispose();
    },
    [shapes],
  );

  return (
    <>
      <color attach="background" args={[horizonColor]} />
      <fog attach="fog" args={[horizonColor, 27, 70]} />
      <hemisphereLight args={['#e6f7ff', '#e8c48e', 1.9]} />
      <directionalLight
        color="#fff1d0"
        position={[-7, 16, 10]}
        intensity={2.6}
        castShadow={shadows}
        shadow-mapSize={[shadowMapSize, shadowMapSize]}
        shadow-normalBias={0.02}
      >
        <orthographicCamera attach="shadow-camera" args={[-13, 13, 10, -10, 1, 45]} />
      </directionalLight>
      <Sky />
      <Sea />
      <mesh geometry={shapes.sand} receiveShadow>
        <meshLambertMaterial map={sandTexture} vertexColors />
      </mesh>
      <mesh geometry={shapes.lines} receiveShadow>
        <meshLambertMaterial vertexColors />
      </mesh>
      <mesh geometry={shapes.net} castShadow>
        <meshLambertMaterial vertexColors />
      </mesh>
      <mesh geometry={shapes.scenery} castShadow>
        <meshLambertMaterial vertexColors />
      </mesh>
      <LandingMark playback={playback} own={own} />
      {playerId !== null && <RunArrow playback={playback} own={own} playerId={playerId} />}
      <Ball playback={playback} />
      <BallOutline playback={playback} outline={ballOutline} controls={controls} />
      <BallTrail playback={playback} />
      <SandBurst playback={playback} />
    </>
  );
}
