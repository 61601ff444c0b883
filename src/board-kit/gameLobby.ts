import type { ItemSlot } from '#rules/items.ts';

/** A field of the room settings that only some games have. */
export type GameSetting =
  | { kind: 'number'; key: string; label: string; min: number; max: number; initial: number }
  /** Displayed, but not editable yet. */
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
      /** Texts for members who cannot change the setting. */
      summary: { on: string; off: string };
    };

interface SettingOption {
  value: number;
  label: string;
}

export interface ItemChoice {
  slot: ItemSlot;
  title: string;
  /** Name of the default look, which everybody has. */
  defaultName: string;
  defaultImage: string;
}

export interface GameItemChoices {
  /** The game whose items these are; the lobby's own game by default. */
  gameSlug?: string;
  /** Text of the lobby's button. */
  label: string;
  choices: readonly ItemChoice[];
  /** Refers players without items to the shop; null when the choice is always offered. */
  shopHint: string | null;
}
