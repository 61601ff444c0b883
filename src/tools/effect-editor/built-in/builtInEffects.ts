/*
 * Lists effects that can be opened by key, each with a loader for its document. Three loaders
 * import their module only when called, which keeps it from loading with this list; the muzzle
 * flash is imported directly and wrapped so that callers can await it alike.
 */
import type { EffectDocument } from '#board-kit/effects/effectDocument.ts';
import { muzzleFlashEffect } from '#board-kit/effects/muzzleFlash.ts';

interface BuiltInEffect {
  key: string;
  label: string;
  load: () => Promise<EffectDocument>;
}

/** Effects of the games besides the bomb, which is opened at the start. */
export const builtInEffects: readonly BuiltInEffect[] = [
  {
    key: 'goal',
    label: 'انفجار گل · فوتبال',
    load: async () => (await import('./footballGoal.ts')).loadFootballGoalClip(),
  },
  { key: 'muzzle', label: 'جرقهٔ شلیک · Table Arena', load: async () => muzzleFlashEffect },
  {
    key: 'blood',
    label: 'پاشش خون · Table Arena',
    load: async () => (await import('./bloodSplash.ts')).loadTableArenaBloodClip(),
  },
  {
    key: 'healing-hp',
    label: 'Healing HP · بازیابی سلامتی',
    load: async () => (await import('#board-kit/effects/healing.ts')).loadHealingHpClip(),
  },
];
