// Written by scripts/media/pack.ts.
export const gameMediaFiles = {
  'src/features/game/board-game/download/forest-board.jpg': '14270ba7b96a11fa.jpg',
  'src/features/game/chess/download/audio/chess-capture.wav': '352075fbefdbc0bf.wav',
  'src/features/game/chess/download/audio/chess-checkmate.wav': '823dbb7a5fc89bda.wav',
  'src/features/game/chess/download/audio/chess-move.wav': '3a42241d52824860.wav',
  'src/features/game/chess/download/audio/forgotten-memories.mp3': '62ad8d74c00a4985.mp3',
  'src/features/game/hokm-pasoor/download/images/cards-1.png': 'e9635e4f3cd010c6.png',
  'src/features/game/hokm-pasoor/download/images/cards-2.png': '65d96b4af93f1844.png',
  'src/features/game/hokm-pasoor/download/images/cards-3.png': '85eb72742cb9e2ea.png',
  'src/features/game/quoridor/download/audio/forgotten-memories.mp3': '3a810d4acfa2512d.mp3',
  'src/features/game/quoridor/download/audio/invalid-action.wav': 'e52f44d69d108614.wav',
  'src/features/game/quoridor/download/audio/pawn-jump.wav': 'd5b3807c33505b9c.wav',
  'src/features/game/quoridor/download/audio/pawn-step-a.wav': 'f35c3198216d11a5.wav',
  'src/features/game/quoridor/download/audio/pawn-step-b.wav': '9b7cefaedfeb9517.wav',
  'src/features/game/quoridor/download/audio/wall-pickup.wav': 'abc2b13688c1a479.wav',
  'src/features/game/quoridor/download/audio/wall-placement.wav': 'fab719b04e87c5fb.wav',
  'src/features/game/quoridor/download/audio/your-turn.wav': 'efffd7b82de39545.wav',
} as const;
