// Written by scripts/media/pack.ts.
export const gameMediaFiles = {
  'src/features/game/board-game/download/forest-board.jpg': '14270ba7b96a11fa.jpg',
  'src/features/game/hokm-pasoor/download/images/cards-1.png': 'e9635e4f3cd010c6.png',
  'src/features/game/hokm-pasoor/download/images/cards-2.png': '65d96b4af93f1844.png',
  'src/features/game/hokm-pasoor/download/images/cards-3.png': '85eb72742cb9e2ea.png',
} as const;
