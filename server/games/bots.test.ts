/*
 * Checks how well the bots play tic-tac-toe, chess and quoridor. Tic-tac-toe is walked through
 * against every possible answer, chess moves are judged on boards written as text, and quoridor is
 * tested by counting wins and by placing pawns. The chess helpers weigh material by themselves
 * instead of asking the bot for its rating. As the hard chess bot also searches by the clock, its
 * tests ask for properties of a move, not for one exact move.
 */
import { describe, expect, test } from 'vitest';
import type { BoardCell } from '#rules/boardCell.ts';
import { applyChessMove } from '#rules/chess/chess.ts';
import { type ChessMove, listChessMoves } from '#rules/chess/match.ts';
import {
  type ChessBoard,
  type ChessColor,
  type ChessPieceType,
  isKingInCheck,
  oppositeChessColor,
} from '#rules/chess/pieces.ts';
import { createRandom } from '#rules/random.ts';
import type { GameState } from '#rules/records/match.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import { getEmptyCells, type TicTacToeState } from '#rules/tic-tac-toe/ticTacToe.ts';
import { chooseChessMove } from './chess/bot.ts';
import type { GameModule } from './module.ts';
import { quoridor } from './quoridor/quoridor.ts';
import { beginMatch, botPlayer, playMatch } from './selfPlay.ts';
import { ticTacToe } from './tic-tac-toe/ticTacToe.ts';

const begin = <State extends GameState>(module: GameModule<State>) =>
  beginMatch(module, 2, createRandom(1), { rounds: 1 });

/** How many matches the second player wins. */
const countWins = <State extends GameState>(
  module: GameModule<State>,
  matches: number,
  [first, second]: [BotDifficulty, BotDifficulty],
) =>
  Array.from({ length: matches }, (_, seed) =>
    playMatch(module, seed, [botPlayer(module, first), botPlayer(module, second)], { rounds: 1 }),
  ).filter(({ ending }) => ending.winners.length === 1 && ending.winners[0] === 'bob').length;

describe('tic-tac-toe', () => {
  // The clock stands still, while the generator is shared and moves on with each draw.
  const moment = { now: 0, random: createRandom(3) };
  const place = (state: Parameters<typeof ticTacToe.apply>[0], userId: string, cell: BoardCell) =>
    ticTacToe.apply(state, userId, { type: 'tic_tac_toe:place', payload: cell }, moment);

  test.each(['ann', 'bob'])('the best bot loses to nobody, playing as %s', (bot) => {
    let matches = 0;
    // Walks the tree of matches: the bot gives one answer to a position, the opponent tries each
    // empty cell. The same state is used for all those cells, so apply must not change the state
    // it is given.
    function answerEverything(state: Parameters<typeof ticTacToe.apply>[0]) {
      const result: TicTacToeState['lastRoundResult'] = state.lastRoundResult;
      if (result) {
        matches += 1;
        // A null winner is a draw, which the best bot may allow.
        expect([bot, null]).toContain(result.winnerUserId);
      } else if (state.currentTurnUserId === bot) {
        const action = ticTacToe.botMove(state, bot, 'hard', moment.random);
        if (action) answerEverything(ticTacToe.apply(state, bot, action, moment));
      } else {
        const userId = state.currentTurnUserId ?? '';
        for (const cell of getEmptyCells(state.board)) answerEverything(place(state, userId, cell));
      }
    }
    answerEverything(begin(ticTacToe));
    // Without this the test would also pass if the walk stopped before any match was over.
    expect(matches).toBeGreaterThan(50);
  });

  test('an easy bot can be beaten', () => {
    expect(countWins(ticTacToe, 40, ['easy', 'hard'])).toBeGreaterThan(5);
  });
});

/**
 * In pawns, and separate from the values the bot uses. The high value of the king makes it the
 * last to take in an exchange.
 */
const values: Record<ChessPieceType, number> = { pawn: 1, knight: 3, bishop: 3, rook: 5, queen: 9, king: 99 };

/** Most material that the side to move can win by captures on this square. */
function exchange(board: ChessBoard, color: ChessColor, square: BoardCell): number {
  const target = board[square.row]?.[square.col];
  if (!target) return 0;
  const takers = listChessMoves({ board }, color)
    .filter(({ to }) => to.row === square.row && to.col === square.col)
    .map(({ from }) => ({ from, value: values[board[from.row]?.[from.col]?.type ?? 'king'] }))
    .sort((a, b) => a.value - b.value);
  // The cheapest piece takes first, as it loses least when it is taken back.
  const [taker] = takers;
  if (!taker) return 0;
  const after = applyChessMove(board, taker.from, square).board;
  // Nobody has to capture, hence the 0. A rook that takes a pawn and is then lost for nothing
  // gives 1 - 5 = -4, so the pawn is left alone and the result is 0.
  return Math.max(0, values[target.type] - exchange(after, oppositeChessColor(color), square));
}

/** Material that a move gains, in pawns, less what the opponent can then win on any one square. */
function balance(board: ChessBoard, color: ChessColor, { from, to }: ChessMove): number {
  const { board: after, captured } = applyChessMove(board, from, to);
  const losses = after.flatMap((squares, row) =>
    squares.map((piece, col) =>
      piece?.color === color ? exchange(after, oppositeChessColor(color), { row, col }) : 0,
    ),
  );
  // The opponent has one move, so the worst square counts and not the sum. A knight that takes a
  // pawn and can then be taken for nothing gives 1 - 3 = -2.
  return (captured ? values[captured.type] : 0) - Math.max(...losses);
}

const letters: Record<string, ChessPieceType> = {
  k: 'king',
  q: 'queen',
  r: 'rook',
  b: 'bishop',
  n: 'knight',
  p: 'pawn',
};

/** Rows from black's side, joined by "/"; capitals are white, digits count empty squares. */
function readBoard(text: string): ChessBoard {
  // Digits become dots first, so that each character is one square: "r5k1" turns into "r.....k.",
  // eight squares.
  return text.split('/').map((row) =>
    [...row.replace(/\d/g, (count) => '.'.repeat(Number(count)))].map((letter) => {
      // A dot has no entry here and so becomes an empty square.
      const type = letters[letter.toLowerCase()];
      return type ? { type, color: letter === letter.toLowerCase() ? 'black' : 'white' } : null;
    }),
  );
}

function chooseIn(
  board: ChessBoard,
  color: ChessColor,
  seed: number,
  difficulty: BotDifficulty = 'hard',
): ChessMove {
  const none = { kingSide: false, queenSide: false };
  // Without castling, a last move or earlier positions, the choice depends on the board, the level
  // and the seed alone, apart from the time to think.
  const position = { board, castlingRights: { white: none, black: none }, lastMove: null };
  const history = { quietMoves: 0, positionKeys: [] };
  const move = chooseChessMove(position, color, history, difficulty, createRandom(seed));
  if (!move) throw new Error('No move found');
  return move;
}

/**
 * The check is needed too: no legal move without a check is stalemate.
 */
const isMate = (board: ChessBoard, color: ChessColor) =>
  isKingInCheck(board, color) && listChessMoves({ board }, color).length === 0;

const mates = (board: ChessBoard, color: ChessColor) =>
  listChessMoves({ board }, color).filter(({ from, to }) =>
    isMate(applyChessMove(board, from, to).board, oppositeChessColor(color)),
  );

describe('the best chess bot', () => {
  test.each<[threat: string, board: string, color: ChessColor]>([
    ['a pawn attacks the knight', 'r5k1/p5pp/5p2/4N3/8/8/P4PPP/R5K1', 'white'],
    ['a bishop attacks the rook', '6k1/p4ppp/5b2/8/3R4/8/P4PPP/6K1', 'white'],
    ['a knight attacks the queen', '6k1/5ppp/8/3n4/5Q2/8/5PPP/6K1', 'white'],
    ['a pawn is guarded', '6k1/5ppp/4p3/3p4/8/3Q4/5PPP/6K1', 'white'],
    ['a rook attacks the bishop from behind', '1r4k1/1b3ppp/8/8/8/8/5PPP/1R4K1', 'black'],
    ['a pawn attacks the bishop', 'r5k1/p4ppp/8/2b5/1P6/8/P4PPP/R5K1', 'black'],
    ['two pieces are attacked by one pawn', 'r5k1/pp4pp/8/8/2n1b3/3P4/PP4PP/R5K1', 'black'],
  ])('does not lose a piece when %s', (_threat, text, color) => {
    const board = readBoard(text);
    // The best balance that any legal move reaches. Some boards may cost material whatever is
    // played, so the bot is measured against this and not against 0.
    const reachable = Math.max(
      ...listChessMoves({ board }, color).map((move) => balance(board, color, move)),
    );
    for (const seed of [1, 2, 3]) {
      expect(balance(board, color, chooseIn(board, color, seed))).toBeGreaterThanOrEqual(reachable);
    }
  });

  test.each(['r1bqkbnr/pppp1ppp/2n5/4p2Q/2B1P3/8/PPPP1PPP/RNB1K1NR', '6k1/5ppp/8/8/8/8/q4PPP/3R2K1'])(
    'sees the mate that threatens: %s',
    (text) => {
      const board = readBoard(text);
      // Makes sure that the mate really threatens; otherwise finding none after black's move would
      // prove nothing.
      expect(mates(board, 'white').length).toBeGreaterThan(0);
      const { from, to } = chooseIn(board, 'black', 1);
      expect(mates(applyChessMove(board, from, to).board, 'white')).toEqual([]);
    },
  );
});

describe.each<BotDifficulty>(['easy', 'medium', 'hard'])('a chess bot of the level %s', (difficulty) => {
  test.each([
    '6k1/5ppp/8/8/8/8/5PPP/3R2K1',
    'r1bqkbnr/pppp1ppp/2n5/4p2Q/2B1P3/8/PPPP1PPP/RNB1K1NR',
    '7k/8/5K2/8/8/8/8/6Q1',
    'k7/8/2K5/8/8/8/8/1Q6',
  ])('mates when it can: %s', (text) => {
    const board = readBoard(text);
    for (const seed of [1, 2, 3, 4, 5]) {
      const { from, to } = chooseIn(board, 'white', seed, difficulty);
      // The bot values a mate at 100,000, far more than the largest misjudgement of 500, so even
      // the easy level has to play one. Where several moves mate, each is accepted.
      expect(isMate(applyChessMove(board, from, to).board, 'black')).toBe(true);
    }
  });

  test('does not let a lost king escape into stalemate', () => {
    const board = readBoard('k7/8/8/3K4/8/8/8/2Q5');
    for (const seed of [1, 2, 3]) {
      const { from, to } = chooseIn(board, 'white', seed, difficulty);
      // The queen could go to c7, which takes every square from the king on a8 without giving
      // check. Black must still have a move after the bot's choice.
      expect(listChessMoves({ board: applyChessMove(board, from, to).board }, 'black')).not.toEqual([]);
    }
  });
});

describe('quoridor', () => {
  test('a better bot wins more', () => {
    expect(countWins(quoridor, 6, ['easy', 'hard'])).toBeGreaterThanOrEqual(4);
  });

  test('the best bot walks into the goal, and bars the way of who would be there first', () => {
    const state = begin(quoridor);
    const [bottom, top] = state.players;
    if (!bottom || !top) throw new Error('Two players are needed.');
    // Moves only the pawns; walls and turn stay as they were at the start.
    const at = (bottomRow: number, topRow: number) => ({
      ...state,
      players: [
        { ...bottom, position: { row: bottomRow, col: 2 } },
        { ...top, position: { row: topRow, col: 6 } },
      ],
    });
    const decide = (board: typeof state) => quoridor.botMove(board, 'ann', 'hard', createRandom(1));
    expect(decide(at(1, 7))).toEqual({ type: 'quoridor:move', payload: { to: { row: 0, col: 2 } } });
    // Ann is five rows from her goal and the opponent one row from the far edge, so walking on
    // would lose the race.
    expect(decide(at(5, 7))?.type).toBe('quoridor:place_wall');
  });
});
