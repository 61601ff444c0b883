import { dialogOnDemand } from '#ui/onDemand.tsx';

/** A player's profile, whose code comes after the start. */
export const PlayerProfileSheet = dialogOnDemand(() =>
  import('./profile/PlayerProfileSheet.tsx').then((module) => module.PlayerProfileSheet),
);
