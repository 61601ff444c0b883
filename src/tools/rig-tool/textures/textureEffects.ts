/*
 * Builds a checkbox and a select that edit two effects of one texture, facing the camera and the
 * animation preset, for its patchable slots together. The starting state is read from the
 * materials. A change is written to every patchable slot, then the select is read back from the
 * materials and the caller is told through onChange. Slots that disagree show as an indeterminate
 * checkbox or as the disabled placeholder option.
 */
import { getTextureAnimationPreset, isCameraFacingSlot } from '#board-kit/materials/materialExtras.ts';
import { setCameraFacingSlot, setTextureAnimationPreset } from '#board-kit/materials/materialPatch.ts';
import { canPatchTextureSlot } from '#board-kit/materials/textureSlots.ts';
import { makeElement } from '../page/makeElement.ts';
import type { TextureUse } from './textureEntries.ts';

/**
 * The keys double as option values and as the presets handed to setTextureAnimationPreset; their
 * order is the order in the select.
 */
const textureAnimationLabels = {
  none: 'بدون انیمیشن',
  wave: 'موج آب',
  'zoom-in': 'زوم این',
  'zoom-out': 'زوم اوت',
  'zoom-in-out': 'زوم رفت‌وبرگشت',
  'pan-horizontal': 'حرکت افقی',
  'pan-vertical': 'حرکت عمودی',
} as const;

/**
 * Looks at own keys only, so inherited names such as "toString" and the placeholder's empty value
 * do not pass as presets.
 */
const isPreset = (key: string): key is keyof typeof textureAnimationLabels =>
  Object.hasOwn(textureAnimationLabels, key);

interface EffectControls {
  element: HTMLElement;
  /** Adds the texture's name to the labels for screen readers. */
  nameFor: (texture: string) => void;
}

/** The effects that the games apply to a texture, for all its uses at once; null where they cannot. */
export function makeEffectControls(uses: TextureUse[], onChange: () => void): EffectControls | null {
  const patchable = uses.filter(({ material, slot }) => canPatchTextureSlot(material, slot));
  if (patchable.length === 0) return null;

  const element = makeElement('div', 'texture-effects');
  const label = makeElement('label', 'check-row');
  const facing = makeElement('input', '', { type: 'checkbox' });
  label.append(facing, 'رو به دوربین');
  const preset = makeElement('select');
  const various = new Option('افکت‌های متفاوت', '');
  various.disabled = true;
  preset.append(
    various,
    ...Object.entries(textureAnimationLabels).map(([key, text]) => new Option(text, key)),
  );
  element.append(label, preset);

  const syncPreset = () => {
    // The set merges equal presets: two slots with "wave" leave one key, which is selected, while
    // "wave" and "none" leave two and bring up the placeholder.
    const keys = new Set(patchable.map(({ material, slot }) => getTextureAnimationPreset(material, slot)));
    const [first = ''] = keys;
    various.hidden = keys.size < 2;
    preset.value = keys.size === 1 ? first : '';
  };
  const count = patchable.filter(({ material, slot }) => isCameraFacingSlot(material, slot)).length;
  facing.checked = count === patchable.length;
  // With 2 of 3 slots facing the camera the box is unchecked but indeterminate; with 0 or 3 it is
  // plainly unchecked or checked.
  facing.indeterminate = count > 0 && !facing.checked;
  syncPreset();

  facing.addEventListener('change', () => {
    for (const { material, slot } of patchable) setCameraFacingSlot(material, slot, facing.checked);
    syncPreset();
    onChange();
  });
  preset.addEventListener('change', () => {
    const { value } = preset;
    if (!isPreset(value)) return;
    for (const { material, slot } of patchable) setTextureAnimationPreset(material, slot, value);
    syncPreset();
    onChange();
  });
  return {
    element,
    nameFor: (texture) => {
      facing.ariaLabel = `رو به دوربین: ${texture}`;
      preset.ariaLabel = `انیمیشن تکسچر: ${texture}`;
    },
  };
}
