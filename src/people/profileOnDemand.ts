import { dialogOnDemand } from '#ui/onDemand.tsx';

/** The player's profile, loaded after the app's start. */
export const PlayerProfileSheet = dialogOnDemand(() =>
  import('./profile/PlayerProfileSheet.tsx').then((module) => module.PlayerProfileSheet),
);
