import { useSyncExternalStore } from 'react';
import type { GraphicsQuality } from '#core/settings/graphics.ts';
import { tableArenaSkinIds } from '#rules/characterSkins.ts';

export const cameras = ['front', 'side', 'back', 'table', 'own', 'aim', 'turn'] as const;
/** The players' own cameras, which show only the arms: waiting, holding the gun, about to take it. */
export const ownCameras: readonly string[] = ['own', 'aim', 'turn'] satisfies (typeof cameras)[number][];
const qualities: readonly GraphicsQuality[] = ['high', 'medium', 'optimized'];
export const patches = [
  'own',
  'none',
  'camera-facing',
  'wave',
  'zoom-in',
  'zoom-out',
  'zoom-in-out',
  'pan-horizontal',
  'pan-vertical',
] as const;

/** Poses over the clip: hands on the table or raised, a hand that takes the gun, the gun held up to the eyes. */
export const poses = ['none', 'table', 'raised', 'take', 'inspect'] as const;
export const effects = ['none', 'bomb', 'muzzle', 'blood', 'healing'] as const;

/** Options of the page; each is a URL parameter, so that scripts can select them. */
export const choices = {
  skin: ['player', ...tableArenaSkinIds],
  clip: [
    'Idle',
    'IdleGun',
    'Shoot',
    'ShootLeft',
    'ShootRight',
    'ShootSelf',
    'Die',
    'PickUpGun',
    'PutDownGun',
    'PeekShell',
    'ArenaStand',
    'ArenaWalk',
    'ArenaFall',
    'IdleBomb',
    'HoldBomb',
    'ReceiveBomb',
    'ThrowBomb',
    'DieBomb',
    'ShopPreview',
    'reset',
  ],
  camera: cameras,
  pose: poses,
  effect: effects,
  patch: patches,
  quality: qualities,
} as const;

const seatedClips = /^(idle|idlegun|shoot.*|die|pickupgun|putdowngun|peekshell)$/i;
export const isSeated = ({ clip, pose }: CharacterView) => pose !== 'none' || seatedClips.test(clip);

/** Seconds that taking the gun lasts; the game starts the clip with it. */
export const takingTime = 1.1;
/** Seconds into the clip when the game shows the gun at the eyes. */
const inspectingTime = 1.4;

/** The time of the clip at a fixed moment. */
export function clipTime(pose: CharacterView['pose'], moment: number, duration: number): number {
  if (pose === 'take') return moment * takingTime;
  if (pose === 'inspect') return inspectingTime;
  // At its exact end a loop shows its first frame.
  return Math.min(moment, 0.9999) * duration;
}

export type Choice = keyof typeof choices;

export interface CharacterView {
  skin: string;
  clip: string;
  camera: (typeof cameras)[number];
  patch: (typeof patches)[number];
  quality: GraphicsQuality;
  pose: (typeof poses)[number];
  effect: (typeof effects)[number];
  /** Position in the clip, the pose and the effect, 0 to 1; null plays them. */
  moment: number | null;
}

function choose<Name extends string>(names: readonly Name[], wanted: string | null): Name {
  const found = names.find((name) => name.toLowerCase() === wanted?.toLowerCase()) ?? names[0];
  if (!found) throw new Error('There is nothing to choose from');
  return found;
}

export function readView(query: string): CharacterView {
  const parameters = new URLSearchParams(query);
  const moment = parameters.get('moment');
  return {
    skin: choose(choices.skin, parameters.get('skin')),
    clip: choose(choices.clip, parameters.get('clip')),
    camera: choose(cameras, parameters.get('camera')),
    pose: choose(poses, parameters.get('pose')),
    effect: choose(effects, parameters.get('effect')),
    patch: choose(patches, parameters.get('patch')),
    quality: choose(qualities, parameters.get('quality')),
    moment: moment ? Number(moment) : null,
  };
}

/** Changes one URL parameter; null removes it. */
export function changeView(name: string, value: string | null) {
  const parameters = new URLSearchParams(location.search);
  if (value === null) parameters.delete(name);
  else parameters.set(name, value);
  history.replaceState(null, '', `?${parameters}${location.hash}`);
  dispatchEvent(new PopStateEvent('popstate'));
}

function subscribe(onChange: () => void) {
  addEventListener('popstate', onChange);
  return () => removeEventListener('popstate', onChange);
}

export const useQuery = () => useSyncExternalStore(subscribe, () => location.search);
