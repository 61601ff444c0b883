/** Gems for the inviter, by number of invited players. */
export const referralRewards: readonly { invites: number; gems: number }[] = [
  { invites: 1, gems: 20 },
  { invites: 3, gems: 80 },
  { invites: 5, gems: 150 },
  { invites: 10, gems: 400 },
];

/** After this many wrong invitation codes the player has to wait before the next one. */
export const wrongInviteCodesAllowed = 5;
