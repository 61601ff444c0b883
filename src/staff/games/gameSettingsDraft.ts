/*
 * Turns a game record into an editable draft and a draft back into the smallest patch. An
 * unchanged draft gives an empty object, which the dialog takes as nothing to save.
 */
import type { AdminGamePatch, AdminGameRecord } from '#rules/records/staffContent.ts';

export type GameSettingsDraft = Required<AdminGamePatch>;

/**
 * Typed by status, so a status added to the record type fails to compile until it has a label.
 */
export const gameStatusLabels: Record<AdminGameRecord['status'], string> = {
  active: 'فعال',
  inactive: 'غیر فعال',
  coming_soon: 'به زودی',
};

export const gameSettingsDraft = ({ name, status, superVip, vip }: AdminGameRecord): GameSettingsDraft => ({
  name,
  status,
  vip,
  superVip,
});

/** Only what differs from the game. */
export function gameSettingsPatch(draft: GameSettingsDraft, game: AdminGameRecord): AdminGamePatch {
  const name = draft.name.trim();
  // Spreading false adds no key, so an unchanged field is absent rather than undefined.
  return {
    ...(name !== game.name && { name }),
    ...(draft.status !== game.status && { status: draft.status }),
    ...(draft.vip !== game.vip && { vip: draft.vip }),
    ...(draft.superVip !== game.superVip && { superVip: draft.superVip }),
  };
}
