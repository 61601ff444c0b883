/*
 * Measures what eight costly characters need in triangles, draw calls, texture memory and creation
 * time. Each dancer times its own cloning and reports it to the crowd, which adds the renderer's
 * figures after a few frames and hands everything to the page, where it is printed as JSON. Two
 * buttons mount and unmount the canvas and the characters separately, so a test can look at what
 * is released in either case.
 */
import { Canvas, useFrame, useThree } from '@react-three/fiber';
import { Suspense, useEffect, useMemo, useRef, useState } from 'react';
import { AnimationMixer, Mesh, Texture } from 'three';
import { useMediaGltf, useMediaGltfList } from '#board-kit/loading/modelLoading.ts';
import { cloneCharacterWithSkin } from '#board-kit/rig/characterSkin.ts';
import { findClip } from '#board-kit/rig/clips.ts';
import { releaseCharacter } from '#board-kit/rig/cloneModel.ts';
import { defaultSkinModelUrl, skinModelUrl } from '#board-kit/rig/skinModels.ts';

/** The most expensive skins: with two materials, animated textures or many triangles. */
const skins = [
  'hmycm',
  'ice_mummy',
  'lava_mummy',
  'aqua_wave',
  'aqua_wave_uv',
  'dwmolc2',
  'cwmyhb2',
  'bmodk',
];
/**
 * The order gives each dancer its place, and the URLs also serve as React keys, so a skin must not
 * be listed twice.
 */
const urls = skins.map(skinModelUrl);

/** Resources that eight characters use. */
interface CrowdCosts {
  triangles: number;
  /**
   * Draw calls of one rendered frame, taken from the renderer together with the triangles.
   */
  calls: number;
  /** Including mipmaps. */
  textureMegabytes: number;
  /** Milliseconds to create each character, in order. */
  dressing: number[];
}

interface DancerProps {
  url: string;
  place: number;
  onDressed: (ms: number) => void;
}

function Dancer({ url, place, onDressed }: DancerProps) {
  const base = useMediaGltf(defaultSkinModelUrl);
  const { scene } = useMediaGltf(url);
  // Cloning happens inside the memo, so it runs and is timed again only when one of the two models
  // changes, not at each render.
  const { character, ms } = useMemo(() => {
    const start = performance.now();
    const character = cloneCharacterWithSkin(base.scene, scene, true, base.animations);
    return { character, ms: performance.now() - start };
  }, [base, scene]);
  // Reporting waits for the effect, so that rendering itself has no side effect on the crowd's
  // list.
  useEffect(() => onDressed(ms), [onDressed, ms]);
  const mixer = useMemo(() => new AnimationMixer(character), [character]);
  useEffect(() => {
    const clip = findClip(character.animations, 'ArenaWalk');
    if (clip) mixer.clipAction(clip).play();
    // The actions are stopped before the character they animate is released.
    return () => {
      mixer.stopAllAction();
      releaseCharacter(character);
    };
  }, [character, mixer]);
  useFrame((_, seconds) => void mixer.update(seconds));
  // Places fill two rows of four: place 0 stands at x -1.5 and z 0, place 5 at x -0.5 (5 % 4 -
  // 1.5) and z -1.
  return <primitive object={character} position={[(place % 4) - 1.5, 0, place < 4 ? 0 : -1]} />;
}

function Crowd({ onCosts }: { onCosts: (costs: CrowdCosts) => void }) {
  // Requests the models of the whole crowd before any dancer renders; the dancers then ask for
  // them by the same URLs.
  useMediaGltfList([defaultSkinModelUrl, ...urls]);
  const { gl, scene } = useThree();
  const dressing = useRef<number[]>([]).current;
  // `void` drops the new length that `push` returns. The dancer's effect passes on the result of
  // this call, and React would take a number for a cleanup function. The memo keeps the identity
  // stable, so the effect does not report twice.
  const onDressed = useMemo(() => (ms: number) => void dressing.push(ms), [dressing]);
  const frames = useRef(0);
  useFrame(() => {
    frames.current += 1;
    // `renderer.info` describes the previous frame.
    if (frames.current !== 4) return;
    // Keyed by the image source, so textures that share one picture are counted once.
    const pictures = new Map<unknown, number>();
    scene.traverse((mesh) => {
      if (!(mesh instanceof Mesh)) return;
      for (const value of Object.values(mesh.material)) {
        if (!(value instanceof Texture) || !value.image) continue;
        // Four bytes per pixel, and a third more for the mipmaps: a picture of 1024 × 1024 takes
        // 4,194,304 × 4 / 3 bytes, about 5.33 megabytes.
        pictures.set(value.source, (value.image.width * value.image.height * 4 * 4) / 3);
      }
    });
    const bytes = [...pictures.values()].reduce((sum, size) => sum + size, 0);
    const { triangles, calls } = gl.info.render;
    // Keeps the last eight times, in case effects have reported more than once.
    onCosts({ triangles, calls, textureMegabytes: bytes / 2 ** 20, dressing: dressing.slice(-skins.length) });
  });
  return urls.map((url, place) => <Dancer key={url} url={url} place={place} onDressed={onDressed} />);
}

/** Eight characters that can be removed with or without their scene. */
export function CrowdScene() {
  const [isOpen, setOpen] = useState(false);
  const [isCrowded, setCrowded] = useState(false);
  const [costs, setCosts] = useState<CrowdCosts | null>(null);
  const crowd = (next: boolean) => {
    // Clearing the figures makes the page print `none` until the new crowd has been measured, so a
    // script cannot mistake old costs for new ones.
    setCosts(null);
    setCrowded(next);
  };
  return (
    <main className="min-h-dvh bg-[#c4d3e0] p-4">
      <div className="flex gap-4">
        <button type="button" aria-pressed={isOpen} onClick={() => setOpen(!isOpen)}>
          scene
        </button>
        <button type="button" aria-pressed={isCrowded} onClick={() => crowd(!isCrowded)}>
          people
        </button>
      </div>
      <output className="block break-all text-xs">{costs ? JSON.stringify(costs) : 'none'}</output>
      <div className="size-40">
        {isOpen && (
          <Canvas shadows dpr={1} camera={{ position: [0, 1.6, 4.5], fov: 45 }}>
            <hemisphereLight intensity={2} />
            <directionalLight position={[-2, 4, 3]} castShadow />
            <Suspense fallback={null}>{isCrowded && <Crowd onCosts={setCosts} />}</Suspense>
          </Canvas>
        )}
      </div>
    </main>
  );
}
