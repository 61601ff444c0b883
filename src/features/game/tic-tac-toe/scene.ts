/*
 * Draws the match on a Phaser canvas and turns taps into cell intents. `syncTicTacToeScene` hands
 * each state to the running scene, or starts the scene with it. The scene compares the state with
 * the marks it has drawn and changes only the cells that differ, while a resize throws everything
 * away and draws it anew. A tap shows its mark at once and locks the board until another state
 * object arrives.
 */
import { AUTO, type Game, type GameObjects, Scale, Scene, type Types } from 'phaser';
import { restWhileStill } from '#board-kit/canvas/gameCanvas.ts';
import type { BoardCell } from '#rules/boardCell.ts';
import type { UserId } from '#rules/records/ids.ts';
import {
  canPlayCell,
  getEmptyCells,
  getTicTacToeMark,
  getWinnerLine,
  type TicTacToeMark,
  type TicTacToeState,
} from '#rules/tic-tac-toe/ticTacToe.ts';
import { drawMark, drawRoundLine, drawTile, ticTacToeColors } from './drawing.ts';

export const ticTacToeSceneKey = 'tic-tac-toe-scene';

type CellIntentHandler = (cell: BoardCell) => void;

/** Data and callbacks of the scene; undefined until the first update when Phaser starts the scene early. */
interface SceneData {
  state?: TicTacToeState;
  currentUserId?: UserId | null;
  onCellIntent?: CellIntentHandler;
}

/**
 * The mark is kept beside its drawing so that `renderCell` can tell whether the cell has changed.
 */
interface DrawnMark {
  mark: TicTacToeMark;
  drawing: GameObjects.Graphics;
}

interface DrawnLine {
  /** Keys of the line's cells. */
  key: string;
  drawing: GameObjects.Graphics;
}

/**
 * Row by row; the index of a cell here is also the index of its touch zone.
 */
const boardCells: readonly BoardCell[] = [0, 1, 2].flatMap((row) => [0, 1, 2].map((col) => ({ row, col })));

const moveKey = ({ row, col }: BoardCell) => `${row}-${col}`;

/** Draws the given state and reports taps on cells that the viewer may play. Lengths are in canvas pixels. */
export class TicTacToeScene extends Scene {
  private currentState: TicTacToeState | null = null;
  /** Null for a spectator. */
  private currentUserId: UserId | null = null;
  /** The state on which the viewer has moved; he cannot move again before the next one. */
  private playedState: TicTacToeState | null = null;
  private onCellIntent: CellIntentHandler = () => {};
  /**
   * Does nothing until `create` replaces it, so `updateState` may call it earlier.
   */
  private wake = () => {};
  /** Touch areas, in the order of `boardCells`. */
  private cells: GameObjects.Zone[] = [];
  private hover: GameObjects.Arc | null = null;
  private gridGraphics: GameObjects.Graphics | null = null;
  private marks = new Map<string, DrawnMark>();
  private winnerLine: DrawnLine | null = null;
  /** The cell whose mark was last animated, as the same state may arrive again. */
  private lastAnimatedMoveKey: string | null = null;
  private boardSize = 0;
  private cellSize = 0;

  constructor() {
    super(ticTacToeSceneKey);
  }

  init({ state, currentUserId, onCellIntent }: SceneData) {
    this.currentState = state ?? null;
    this.currentUserId = currentUserId ?? null;
    this.onCellIntent = onCellIntent ?? (() => {});
    // A mark already on the board at the start is drawn at rest, without the pop.
    this.lastAnimatedMoveKey = state?.lastMove ? moveKey(state.lastMove) : null;
  }

  create() {
    this.cameras.main.setBackgroundColor(ticTacToeColors.bg);
    // Does the first drawing too: sizes, grid, zones and, if there is one, the state.
    this.handleResize();
    this.scale.on(Scale.Events.RESIZE, this.handleResize, this);
    // The scale manager belongs to the game, so the listener has to be removed when the scene
    // goes.
    this.events.once('destroy', () => this.scale.off(Scale.Events.RESIZE, this.handleResize, this));
    // The callback is true while tweens exist, so marks popping in and a growing winner line count
    // as movement.
    this.wake = restWhileStill(this.game, () => this.tweens.getTweens().length > 0);
  }

  updateState(state: TicTacToeState, currentUserId: UserId | null, onCellIntent: CellIntentHandler) {
    this.wake();
    // When a running match is opened, its last mark is not animated.
    if (!this.currentState && state.lastMove) this.lastAnimatedMoveKey = moveKey(state.lastMove);
    // The fields must be set before `renderState`, whose cursors depend on `canPlay`, which reads
    // them.
    this.currentState = state;
    this.currentUserId = currentUserId;
    this.onCellIntent = onCellIntent;
    // Without a grid `create` has not run yet, so the state is only stored.
    if (this.gridGraphics) this.renderState(state);
  }

  private handleResize() {
    // `resetBoardGraphics` forgets this key. Without putting it back, the newest mark would pop in
    // again after every resize.
    const lastAnimated = this.lastAnimatedMoveKey;
    // On a canvas 300 by 400 the board is 240 wide and a cell 80.
    this.boardSize = 0.8 * Math.min(this.scale.width, this.scale.height);
    this.cellSize = this.boardSize / 3;
    // Comes before the new grid: old marks have the wrong size and place, and emptying the map
    // makes `renderCell` draw them again, above the grid.
    this.resetBoardGraphics();
    this.lastAnimatedMoveKey = lastAnimated;
    this.drawBoard();
    if (this.currentState) this.renderState(this.currentState);
  }

  /**
   * The middle cell lies at the canvas centre and the others one cell away: with a width of 300
   * and cells of 80, column 2 is at 150 + 80 = 230.
   */
  private cellCenter({ row, col }: BoardCell) {
    return {
      x: this.scale.width / 2 + this.cellSize * (col - 1),
      y: this.scale.height / 2 + this.cellSize * (row - 1),
    };
  }

  private drawBoard() {
    this.gridGraphics?.destroy();
    for (const cell of this.cells) cell.destroy();
    // The graphics object sits at the canvas centre, so tiles and lines below use offsets from
    // there, while the zones use canvas positions.
    const grid = this.add.graphics({ x: this.scale.width / 2, y: this.scale.height / 2 });
    const width = Math.max(4, 0.02 * this.boardSize);
    const half = this.boardSize / 2;
    for (const { col, row } of boardCells) {
      const center = { x: this.cellSize * (col - 1), y: this.cellSize * (row - 1) };
      // Smaller than the space between the lines, so a tile does not touch them: for a board of
      // 240 it is 0.95 * (80 - 4.8) = 71.44.
      drawTile(grid, center, 0.95 * (this.cellSize - width));
    }
    for (const offset of [-this.cellSize / 2, this.cellSize / 2]) {
      drawRoundLine(grid, { x: offset, y: -half }, { x: offset, y: half }, width, ticTacToeColors.grid);
      drawRoundLine(grid, { x: -half, y: offset }, { x: half, y: offset }, width, ticTacToeColors.grid);
    }
    this.gridGraphics = grid;
    this.cells = boardCells.map((cell) => {
      const { x, y } = this.cellCenter(cell);
      const zone = this.add.zone(x, y, this.cellSize, this.cellSize).setInteractive({ useHandCursor: true });
      zone.on('pointerover', () => this.showHover(cell));
      zone.on('pointerout', () => this.hideHover());
      zone.on('pointerdown', () => this.handleCellClick(cell));
      return zone;
    });
  }

  private renderState(state: TicTacToeState) {
    this.hideHover();
    for (const [index, cell] of boardCells.entries()) {
      this.renderCell(state, cell);
      const cursor = this.canPlay(cell) ? 'pointer' : 'default';
      const input = this.cells[index]?.input;
      if (input) input.cursor = cursor;
    }
    this.renderWinnerLine(getWinnerLine(state.board));
    // An empty board means a new round. `renderCell` has removed the marks by now, but the last
    // animated key must go too, or a first move on that same cell would appear without its pop.
    if (getEmptyCells(state.board).length === boardCells.length) this.resetBoardGraphics();
  }

  private renderCell({ board, lastMove }: TicTacToeState, cell: BoardCell) {
    const key = moveKey(cell);
    const mark = board[cell.row]?.[cell.col] ?? null;
    const drawn = this.marks.get(key);
    // Also covers the viewer's own move when the server confirms it: the mark drawn on the tap
    // stays and its animation runs on. A refused move differs here, mark against null, and is
    // removed below.
    if ((drawn?.mark ?? null) === mark) return;
    drawn?.drawing.destroy();
    this.marks.delete(key);
    if (!mark) return;
    const isNewest = lastMove !== null && moveKey(lastMove) === key;
    if (isNewest && this.lastAnimatedMoveKey !== key) this.popIn(cell, mark);
    else this.marks.set(key, { mark, drawing: this.drawMark(cell, mark) });
  }

  private popIn(cell: BoardCell, mark: TicTacToeMark) {
    const drawing = this.drawMark(cell, mark).setScale(0.2).setAlpha(0);
    this.tweens.add({ targets: drawing, scale: 1, alpha: 1, duration: 260, ease: 'Back.easeOut' });
    this.marks.set(moveKey(cell), { mark, drawing });
    // Remembered so that the same move, if drawn again, appears at rest.
    this.lastAnimatedMoveKey = moveKey(cell);
  }

  private drawMark(cell: BoardCell, mark: TicTacToeMark): GameObjects.Graphics {
    const { x, y } = this.cellCenter(cell);
    const width = Math.max(4, 0.08 * this.cellSize);
    const half = 0.28 * this.cellSize;
    // Placed at the cell's centre with the mark drawn round 0, 0, so `popIn` scales it from its
    // middle.
    const drawing = this.add.graphics({ x, y });
    drawMark(drawing, mark, half, width);
    return drawing;
  }

  private renderWinnerLine(line: BoardCell[] | null) {
    const key = line?.map(moveKey).join('|');
    // Without a winner both sides are undefined, so nothing happens. With one, a key such as
    // `0-0|1-1|2-2` keeps a repeated state from starting the line's growth again.
    if (this.winnerLine?.key === key) return;
    this.winnerLine?.drawing.destroy();
    this.winnerLine = line && key ? { key, drawing: this.drawWinnerLine(line) } : null;
  }

  /**
   * Only the ends of the three cells matter; the middle one is skipped.
   */
  private drawWinnerLine([first, , last]: BoardCell[]): GameObjects.Graphics {
    const drawing = this.add.graphics().setAlpha(0.95);
    if (!first || !last) return drawing;
    const start = this.cellCenter(first);
    const end = this.cellCenter(last);
    const width = Math.max(6, 0.1 * this.cellSize);
    this.tweens.addCounter({
      from: 0,
      to: 1,
      duration: 420,
      ease: 'Cubic.easeOut',
      onUpdate: (tween) => {
        const grown = tween.getValue() ?? 0;
        const tip = { x: start.x + (end.x - start.x) * grown, y: start.y + (end.y - start.y) * grown };
        // The counter is not bound to the drawing, which a resize or a new round may destroy
        // within the 420 ms.
        if (!drawing.active) return;
        // Each step clears the line and draws it whole up to the new tip; at 0.5 it reaches
        // halfway.
        drawRoundLine(drawing.clear(), start, tip, width, ticTacToeColors.win);
      },
    });
    return drawing;
  }

  /** Clears the board for a new round, in which marks are animated again, including one on the cell played last. */
  private resetBoardGraphics() {
    for (const { drawing } of this.marks.values()) drawing.destroy();
    this.marks.clear();
    this.winnerLine?.drawing.destroy();
    this.winnerLine = null;
    this.lastAnimatedMoveKey = null;
    this.hideHover();
  }

  /**
   * States are compared by identity, so passing the same object again, for example after a pause,
   * does not unlock the board.
   */
  private canPlay({ row, col }: BoardCell): boolean {
    const { currentState, currentUserId, playedState } = this;
    return (
      currentState !== null &&
      currentState !== playedState &&
      canPlayCell(currentState, currentUserId, row, col)
    );
  }

  private showHover(cell: BoardCell) {
    if (!this.canPlay(cell)) return;
    this.hideHover();
    const { x, y } = this.cellCenter(cell);
    this.hover = this.add.circle(x, y, 0.34 * this.cellSize, ticTacToeColors.hover, 0.13);
  }

  private hideHover() {
    this.hover?.destroy();
    this.hover = null;
  }

  private handleCellClick(cell: BoardCell) {
    const { currentState, currentUserId } = this;
    if (!currentState || !currentUserId || !this.canPlay(cell)) return;
    this.hideHover();
    // Draws the mark before the server answers. If the move is refused, the next state removes it.
    const mark = getTicTacToeMark(currentState, currentUserId);
    if (mark) this.popIn(cell, mark);
    // Locks before reporting, so nothing the handler sets off can play a second cell on this
    // state.
    this.playedState = currentState;
    this.onCellIntent(cell);
  }
}

/** `GameCanvasHost` sets size and scaling. */
export const createTicTacToeGameConfig = (): Types.Core.GameConfig => ({
  type: AUTO,
  backgroundColor: '#f8fafc',
  scene: [TicTacToeScene],
  antialias: true,
});

export function syncTicTacToeScene(
  game: Game,
  state: TicTacToeState,
  currentUserId: UserId | null,
  onCellIntent: CellIntentHandler,
) {
  const scene = game.scene.getScene(ticTacToeSceneKey);
  // An existing scene keeps its drawings and is only updated; otherwise the data reaches `init`
  // through the start.
  if (scene instanceof TicTacToeScene) scene.updateState(state, currentUserId, onCellIntent);
  else game.scene.start(ticTacToeSceneKey, { state, currentUserId, onCellIntent });
}
