import type { AnimationMode } from '../state.ts';

interface ModeInfo {
  label: string;
  /** Seconds of one full cycle. */
  period: number;
  /** Whether an export can contain it as a clip. */
  bake: boolean;
}

/** The test motions, which are computed for any skeleton with the usual bone names. */
export const animationModes: Readonly<Record<AnimationMode, ModeInfo>> = {
  walk: { label: 'راه رفتن', period: 1 / 0.9, bake: true },
  run: { label: 'دویدن', period: 1 / 1.4, bake: true },
  sit: { label: 'نشستن', period: 8, bake: true },
  lie: { label: 'دراز کشیدن', period: 8, bake: true },
  wave: { label: 'تکان همه استخوان‌ها (تست)', period: 0, bake: false },
};

export const isAnimationMode = (name: unknown): name is AnimationMode =>
  typeof name === 'string' && Object.hasOwn(animationModes, name);
