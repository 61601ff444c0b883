/*
 * Plays chess on two phones against a real server, by tap, drag and keyboard, and checks what both
 * boards show. All tests share one table. Before each test a match is started if none is running,
 * and the two pages are assigned to the colours. Most tests then lay a position with setUp, act on
 * one page, and wait with expectPosition until both phones agree and nothing moves, so that the
 * next step measures squares at rest.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { type ChessState, chessPromotionPieces } from '#rules/chess/chess.ts';
import { createChessPosition, startChessHistory } from '#rules/chess/match.ts';
import type { ChessBoard, ChessColor, ChessPieceType } from '#rules/chess/pieces.ts';
import { drawFinger, tapTwice } from './kit/finger.ts';
import { LayableTable, turnFrom } from './kit/layableTable.ts';
import { waitFor } from './kit/matchTable.ts';

/** Pieces by square, as in the labels of the board's buttons; null for an empty square. */
type Position = Record<string, `${ChessColor} ${ChessPieceType}` | null>;

/**
 * The names are compared with the end of a label such as "white king".
 */
const pieceTypes: readonly ChessPieceType[] = ['king', 'queen', 'rook', 'bishop', 'knight', 'pawn'];

let game: LayableTable<ChessState>;
let white: Page;
let black: Page;

beforeAll(async () => {
  game = await LayableTable.open('chess');
});
afterAll(() => game?.close());
beforeEach(async () => {
  // A test that plays to the end leaves no match behind, while the others leave theirs running for
  // the next test.
  if (!(await game.table.readMatch())) await game.table.start();
  const [first, second] = game.table.seats;
  // The first player of the state has white. Who that is may change with a new match, so the pages
  // are assigned before each test.
  const isFirstWhite = game.match.state.players[0]?.id === first.player.id;
  [white, black] = isFirstWhite ? [first.page, second.page] : [second.page, first.page];
});

/** Replaces the position of the running match. */
async function setUp(pieces: Position, mover: ChessColor) {
  // The rows of the start position are only used for their shape; each square is emptied first.
  const board: ChessBoard = createChessPosition().board.map((row) => row.map(() => null));
  for (const [square, piece] of Object.entries(pieces)) {
    const type = pieceTypes.find((name) => piece?.endsWith(name));
    const color = piece?.startsWith('white') ? 'white' : 'black';
    // Row 0 is the eighth rank and column 0 the a-file: "e1" gives row 8 - 1 = 7 and column 101 -
    // 97 = 4. A null piece finds no type and leaves the square empty.
    board[8 - Number(square[1])]![square.charCodeAt(0) - 97] = type ? { type, color } : null;
  }
  // Everything but the board is that of a new game, which is why a king on e1 or e8 may still
  // castle.
  const position = { ...createChessPosition(), board };
  // The later fields win over those of the running match. The history begins anew with this
  // position, so it holds no moves that do not lead to it.
  await game.lay((state) => ({
    ...state,
    ...position,
    currentTurnUserId: state.players.find(({ color }) => color === mover)?.id ?? null,
    ...turnFrom(Date.now()),
    checkedColor: null,
    history: startChessHistory(position),
  }));
  // Without this wait a finger could touch a board that still shows the old position.
  await expectPosition(pieces);
}

/**
 * Only the start of the label is compared, so a square is found whether it is empty ("a2") or
 * taken ("a2, white pawn").
 */
const squareOn = (page: Page, name: string) => page.locator(`.chess-square[aria-label^="${name}"]`);

/** Waits until both phones show these squares and no piece is moving. */
async function expectPosition(pieces: Position) {
  for (const page of [white, black]) {
    for (const [square, piece] of Object.entries(pieces)) {
      // Here the whole label counts, so null demands an empty square.
      await page.locator(`.chess-square[aria-label="${piece ? `${square}, ${piece}` : square}"]`).waitFor();
    }
    // A label may already be right while the picture of the piece is still on its way.
    await waitFor('rest', async () => (await page.locator('.chess-moving-piece').count()) === 0);
  }
}

async function centerOf(page: Page, square: string) {
  const box = await squareOn(page, square).boundingBox();
  if (!box) throw new Error(`${square} is not shown`);
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}

async function tap(page: Page, ...squares: string[]) {
  for (const square of squares) {
    // Measured anew for each tap, as the first one may change the layout.
    const { x, y } = await centerOf(page, square);
    await page.touchscreen.tap(x, y);
  }
}

const drag = async (page: Page, from: string, to: string, whileHeld?: () => Promise<void>) =>
  drawFinger(page, await centerOf(page, from), await centerOf(page, to), whileHeld);

const kings: Position = { e1: 'white king', e8: 'black king' };

it('shows each player his own side at the bottom', async () => {
  for (const [page, corner] of [
    [white, 'a1'],
    [black, 'h8'],
  ] as const) {
    // The board is eight squares wide, so the middle of a corner square lies 1/16 from the left
    // and 15/16 from the top. For black that corner is h8.
    const board = await page.locator('.chess-board').boundingBox();
    const { x, y } = await centerOf(page, corner);
    expect(board && [(x - board.x) / board.width, (y - board.y) / board.height]).toEqual([
      expect.closeTo(1 / 16),
      expect.closeTo(15 / 16),
    ]);
  }
});

it('takes a held piece back when a dialog covers the board', async () => {
  await setUp({ ...kings, a2: 'white pawn' }, 'white');
  // The server's own answer is passed on with just the version and the flag changed, so the page
  // keeps its other settings.
  await white.route('**/api/settings', async (route) => {
    const response = await route.fetch();
    const json = { ...(await response.json()), version: '9.0.0', softUpdateEnabled: true };
    await route.fulfill({ response, json });
  });
  const offer = white.getByRole('dialog', { name: 'بروزرسانی موجود است' });
  // The dialog comes up while the finger is still down. Lifting it over a4 afterwards must not
  // count as a move.
  await drag(white, 'a2', 'a4', async () => {
    await white.evaluate(() => dispatchEvent(new Event('nuvaro:appReleaseUpdated')));
    await offer.waitFor();
  });
  await offer.getByRole('button', { name: 'بعداً' }).click();
  await offer.waitFor({ state: 'detached' });
  await expectPosition({ a2: 'white pawn', a4: null });
  // A second drag shows that the board has let go of the first one and still takes moves.
  await drag(white, 'a2', 'a3');
  await expectPosition({ a2: null, a3: 'white pawn' });
  // The page outlives this test, and later ones need the real settings.
  await white.unroute('**/api/settings');
});

it('castles, takes in passing and promotes', async () => {
  await setUp({ ...kings, h1: 'white rook', a8: 'black rook' }, 'white');
  // Only the king is moved by hand; the rook has to follow from h1 to f1 by itself.
  await tap(white, 'e1', 'g1');
  await expectPosition({ g1: 'white king', f1: 'white rook', h1: null });
  await drag(black, 'e8', 'c8');
  await expectPosition({ c8: 'black king', d8: 'black rook', a8: null });

  await setUp({ ...kings, e2: 'white pawn', d4: 'black pawn' }, 'white');
  await tap(white, 'e2', 'e4');
  await expectPosition({ e4: 'white pawn' });
  // The taken pawn stands on e4, not on the square e3 where the black one lands, so e4 has to be
  // checked as well.
  await tap(black, 'd4', 'e3');
  await expectPosition({ e3: 'black pawn', e4: null, d4: null });

  await setUp({ ...kings, a7: 'white pawn' }, 'white');
  // The second of two quick taps does not choose what comes up below the finger.
  await tap(white, 'a7');
  // The first tap moves the pawn and opens the choice under the finger. Had the second one chosen
  // a piece, the dialog would be gone and the count below would fail.
  await tapTwice(white, await centerOf(white, 'a8'));
  const choices = white.getByRole('dialog', { name: 'تبدیل پیاده' }).locator('.chess-promotion');
  expect(await choices.count()).toBe(chessPromotionPieces.length);
  await choices.filter({ hasText: 'اسب' }).tap();
  await expectPosition({ a8: 'white knight', a7: null });
});

it('can be played by keyboard, and tells the moves to who does not see them', async () => {
  await setUp({ ...kings, a2: 'white pawn', b4: 'black pawn' }, 'white');
  const spoken = (page: Page) => page.locator('p.sr-only[role=status]').textContent();
  await squareOn(white, 'a2').focus();
  // This Enter picks the pawn up; the next one puts it on the square that has the focus by then.
  await white.keyboard.press('Enter');
  // One row up is eight squares back.
  for (let square = 0; square < 8; square += 1) await white.keyboard.press('Shift+Tab');
  await white.keyboard.press('Enter');
  await expectPosition({ a2: null, a3: 'white pawn' });
  // The focus stays on the square of the move, so the player can go on from there.
  expect(await white.evaluate(() => document.activeElement?.ariaLabel)).toBe('a3, white pawn');
  expect(await spoken(black)).toBe('پیاده سفید از a2 به a3 رفت. نوبت شماست');
  await tap(black, 'b4', 'a3');
  await expectPosition({ b4: null, a3: 'black pawn' });
  expect(await spoken(black)).toBe('پیاده سیاه از b4 به a3 رفت و پیاده را زد. نوبت سفید است');
});

/** Records in every frame the columns at which white rooks are drawn, with fractions while they move. */
const watchRooks = (page: Page) =>
  page.evaluate(() => {
    const seen: number[][] = [];
    const look = () => {
      const board = document.querySelector('.chess-board')?.getBoundingClientRect();
      const rooks = document.querySelectorAll('[aria-label="white rook"] .chess-piece-picture');
      if (board) {
        const boxes = [...rooks].map((rook) => rook.getBoundingClientRect());
        // The middle of a rook in columns, counted from 0: on a board 800 wide, a middle at 350
        // gives 8 * 350 / 800 - 0.5 = 3, the d-file for white.
        seen.push(boxes.map(({ left, width }) => (8 * (left + width / 2 - board.left)) / board.width - 0.5));
      }
      requestAnimationFrame(look);
    };
    look();
    // The page keeps the same array and goes on filling it, so a later read finds all frames up to
    // then.
    Object.assign(window, { seenRooks: seen });
  });

it('leaves a dropped piece on its square while the server thinks', async () => {
  await setUp({ ...kings, a1: 'white rook' }, 'white');
  const { context } = game.server;
  const { tellUser } = context;
  // Each message of the server is held for 400 ms, which leaves many frames between the drop and
  // the answer.
  context.tellUser = (...message) => void setTimeout(() => tellUser(...message), 400);
  await drag(white, 'a1', 'd1');
  await watchRooks(white);
  await expectPosition({ d1: 'white rook', a1: null });
  // The server is shared by all tests, so the delay must not outlive this one.
  context.tellUser = tellUser;
  const seen = await white.evaluate(() => ('seenRooks' in window ? (window.seenRooks as number[][]) : []));
  // Without recorded frames the loop below would pass without checking anything.
  expect(seen.length).toBeGreaterThan(5);
  // One rook in each frame, less than half a column from d: a jump back to a1 would show as 0.
  for (const columns of seen) expect(columns).toEqual([expect.closeTo(3, 0)]);
});

it('takes a refused move back, and an impossible one too', async () => {
  await setUp({ ...kings, a1: 'white rook' }, 'white');
  // A rook cannot move diagonally, so this one comes back whatever the server thinks.
  await drag(white, 'a1', 'b2');
  await expectPosition({ a1: 'white rook', b2: null });
  game.changeSilently();
  await drag(white, 'a1', 'd1');
  await expectPosition({ a1: 'white rook', d1: null });
  // The move that was just refused now goes through, so the page has caught up with the match.
  await tap(white, 'a1', 'd1');
  await expectPosition({ d1: 'white rook', a1: null });
});

/**
 * The banners stand in the order white, black. In the mate the rook on a7 closes the seventh rank
 * while the other gives check on b8. In the stalemate the queen on g6 and the king on f7 cover g8,
 * g7 and h7, but nobody attacks h8.
 */
const endings: [ending: string, pieces: Position, from: string, to: string, banners: string[]][] = [
  [
    'mate',
    { e1: 'white king', g8: 'black king', a7: 'white rook', b1: 'white rook' },
    'b1',
    'b8',
    ['بردی!', 'باختی!'],
  ],
  ['stalemate', { f7: 'white king', h8: 'black king', g1: 'white queen' }, 'g1', 'g6', ['مساوی!', 'مساوی!']],
];

it.each(endings)('ends with %s', async (ending, pieces, from, to, banners) => {
  await setUp(pieces, 'white');
  await tap(white, from, to);
  const scenes = [white, black].map((page) => page.locator('.chess-mate-overlay'));
  // Only a mate has a scene of its own before the result.
  if (ending === 'mate') await Promise.all(scenes.map((scene) => scene.waitFor()));
  await Promise.all([white, black].map((page, seat) => page.getByText(banners[seat] ?? '').waitFor()));
  // By the time the result is readable the scene has to be gone, and after a stalemate there is
  // none.
  for (const scene of scenes) expect(await scene.count()).toBe(0);
  await Promise.all([white, black].map((page) => page.waitForURL(`**/rooms/${game.table.roomId}`)));
});
