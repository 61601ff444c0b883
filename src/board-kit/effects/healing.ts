/*
 * Builds the healing effect in code: a pulsing ring on the ground, a cylinder of light and seeded
 * particles that rise out of the ring. One random sequence feeds first the pictures and then the
 * particles, so the order of the calls is part of the result. The finished document is built on
 * first use and then kept.
 */
import type { Random } from '#rules/random.ts';
import {
  type EffectDocument,
  type EffectKeyframe,
  type EffectLayer,
  effectFacingAxes,
  effectPlaybackRules,
  effectPoseDefaults,
} from './effectDocument.ts';
import { drawHealingPictures } from './healingPictures.ts';
import { evaluateLayerPose } from './layerPose.ts';

const durationMs = 3000;

/** Particles that rise in the light. `life` is in milliseconds, `rise` in scene units. */
const healingParticleKinds = [
  {
    image: 'plus',
    name: 'علامت +',
    count: 20,
    size: 0.105,
    life: 1530,
    scaleX: 1,
    rise: 0.93,
    opacity: 0.92,
  },
  {
    image: 'circle',
    name: 'ذرهٔ دایره‌ای',
    count: 8,
    size: 0.082,
    life: 1130,
    scaleX: 1,
    rise: 0.65,
    opacity: 0.72,
  },
  { image: 'blur', name: 'ذرهٔ محو', count: 14, size: 0.105, life: 900, scaleX: 1, rise: 0.52, opacity: 0.87 },
  {
    image: 'streak',
    name: 'رگهٔ نوری',
    count: 10,
    size: 0.185,
    life: 1230,
    scaleX: 0.55,
    rise: 1.14,
    opacity: 0.8,
  },
];

/** Seeded, so that the effect is the same on every device. */
function createParticleRandom(seed: number): Random {
  let state = seed;
  return () => {
    // `Math.imul` keeps the low 32 bits of the product and `>>> 0` makes the sum unsigned, so the
    // result is at least 0 and below 1.
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return state / 2 ** 32;
  };
}

const createLayer = (
  name: string,
  image: string,
  base: Partial<EffectLayer['base']>,
  frames: EffectKeyframe[],
): EffectLayer => ({
  name,
  image,
  columns: 1,
  rows: 1,
  color: '#ffffff',
  blend: 'add',
  facingAxes: [],
  autoKey: [],
  base: { ...effectPoseDefaults, ...base },
  frames,
});

/**
 * Rotation has keys only at both ends, so the ring makes one even turn in 3000 ms while size and
 * opacity pulse on their own keys.
 */
const ring = createLayer('حلقهٔ کف', 'ring', { y: 0.002, rotationX: -90 }, [
  { ms: 0, size: 0.3, opacity: 0, rotation: 0 },
  { ms: 240, size: 1.64, opacity: 0.8 },
  { ms: 700, size: 2.18, opacity: 1 },
  { ms: 1300, size: 1.78, opacity: 0.82 },
  { ms: 1930, size: 2.25, opacity: 1 },
  { ms: 2450, size: 1.82, opacity: 0.85 },
  { ms: 3000, size: 0.24, opacity: 0, rotation: 360 },
]);

/**
 * With size 1 and a square picture the height is 1.04; centred at half of that, 0.52, the cylinder
 * stands on y = 0.
 */
const column: EffectLayer = {
  ...createLayer('گرادیان استوانه‌ای', 'column', { y: 0.52, scaleY: 1.04 }, [
    { ms: 0, scaleX: 0.18, opacity: 0 },
    { ms: 240, scaleX: 0.95, opacity: 0.68 },
    { ms: 700, scaleX: 1.3, opacity: 0.93 },
    { ms: 1300, scaleX: 1.05, opacity: 0.7 },
    { ms: 1930, scaleX: 1.37, opacity: 1 },
    { ms: 2450, scaleX: 1.1, opacity: 0.75 },
    { ms: 3000, scaleX: 0.14, opacity: 0 },
  ]),
  geometry: 'cylinder',
};

/**
 * Each call takes its random numbers in a fixed order; an added, removed or moved call changes the
 * particles that follow.
 */
function createParticle(kind: (typeof healingParticleKinds)[number], i: number, random: Random): EffectLayer {
  const life = Math.round(kind.life * (0.8 + 0.35 * random()));
  // Leaves room for the whole life before the effect ends: a life of 1760 ms must start by 1240
  // ms, while short lives are held to 2050 ms.
  const latestStart = Math.min(2050, durationMs - life);
  // Gives each index its own part of the time span, with some scatter. `i + 0.8 * random()` stays
  // below `count`, so the start never passes `latestStart`.
  const start = Math.round(100 + ((latestStart - 100) * (i + 0.8 * random())) / kind.count);
  // Follows the ring's width at that moment: at 240 ms it is 1.64, so the particle starts about
  // 0.2 to 0.62 from the centre.
  const distance = evaluateLayerPose(ring, start).size * (0.12 + 0.26 * random());
  const angle = 2 * Math.PI * random();
  const x = Math.cos(angle) * distance;
  const z = Math.sin(angle) * distance;
  const size = kind.size * (0.68 + 0.68 * random());
  const y = kind.rise * (0.73 + 0.55 * random());
  // Position and size have a key only at the end, so they run evenly from the base over the whole
  // life, while opacity rises quickly and fades slowly.
  const frames = [
    { ms: start, opacity: 0 },
    { ms: Math.round(start + 0.13 * life), opacity: kind.opacity },
    { ms: Math.round(start + 0.48 * life), opacity: 0.75 * kind.opacity },
    { ms: start + life, x: 1.18 * x, z: 1.18 * z, y, size: 0.7 * size, opacity: 0 },
  ];
  const base = { x, y: 0.025, z, size, scaleX: kind.scaleX };
  const layer = createLayer(`${kind.name} ${i + 1}`, kind.image, base, frames);
  return { ...layer, facingAxes: [...effectFacingAxes] };
}

export function buildHealingHpClip(): EffectDocument {
  const random = createParticleRandom(5721);
  const images = drawHealingPictures(random);
  const particles = healingParticleKinds.flatMap((kind) =>
    Array.from({ length: kind.count }, (_, i) => createParticle(kind, i, random)),
  );
  return {
    format: 'nuvaro.effect.v3',
    space: '3d',
    id: 'healing-hp',
    name: 'Healing HP',
    game: 'general',
    trigger: 'At ground level beneath a character receiving healing.',
    playback: effectPlaybackRules,
    durationMs,
    images,
    layers: [ring, column, ...particles],
  };
}

/**
 * Filled on the first call rather than on import, because drawing the pictures needs a canvas.
 */
let healingHpClip: EffectDocument | undefined;

/** Returns the same document on every call; it must not be changed. */
export function loadHealingHpClip(): EffectDocument {
  healingHpClip ??= buildHealingHpClip();
  return healingHpClip;
}
