/**
 * Games whose tutorial opens by itself before a player's first match, which waits for him. The values are the keys in
 * local storage by which his device remembers that he has closed it.
 */
export const firstTutorials = {
  tic_tac_toe: 'tictactoeTutorialSeen',
  chess: 'chessTutorialSeen',
  quoridor: 'quoridorTutorialSeen',
  ludo: 'ludoTutorialSeen',
} as const;

const keysBySlug = new Map<string, string>(Object.entries(firstTutorials));

/** Undefined for a game without a tutorial that opens by itself. */
export const firstTutorialOf = (gameSlug = ''): string | undefined => keysBySlug.get(gameSlug);
