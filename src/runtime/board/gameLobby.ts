import type { ItemSlot } from '#runtime/rules/items.ts';

/** A field of the room's settings that only some games have. */
export type GameSetting =
  | { kind: 'number'; key: string; label: string; min: number; max: number; initial: number }
  /** Shown, but not to be changed yet. */
  | {
      kind: 'fixed';
      key: string;
      label: string;
      hint: string;
      value: number;
      options: readonly SettingOption[];
    }
  | {
      kind: 'switch';
      key: string;
      label: string;
      hint: string;
      /** What members read who can't change it. */
      summary: { on: string; off: string };
    };

interface SettingOption {
  value: number;
  label: string;
}

export interface ItemChoice {
  slot: ItemSlot;
  title: string;
  /** The look that everybody has. */
  defaultName: string;
  defaultImage: string;
}

export interface GameItemChoices {
  /** Name of the lobby's button. */
  label: string;
  choices: readonly ItemChoice[];
  /** What the shop has for players who own nothing; null where the choice is always offered. */
  shopHint: string | null;
}
