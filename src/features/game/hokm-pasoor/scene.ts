/*
 * Draws a Hokm table on a Phaser canvas and turns a dropped card into a move. The page hands over
 * states through syncHokmScene, which feeds either init, before the scene exists, or syncFromBoard
 * afterwards. One shared table object carries the latest state to the hand, the trick and the deal
 * intro. A played card is shown at once from a predicted state, and the page is told after that.
 * While a completed trick is gathered or the intro runs, new states are stored and their drawing
 * waits.
 */
import { AUTO, type Game, type GameObjects, type Input, Scale, Scene, type Types } from 'phaser';
import { getSceneUiDpr, restWhileStill } from '#board-kit/canvas/gameCanvas.ts';
import { getServerNow } from '#core/match/clock.ts';
import { type HokmCardId, sortHokmHand } from '#rules/hokm/cards.ts';
import { type HokmState, predictHokmPlay } from '#rules/hokm/hokm.ts';
import type { UserId } from '#rules/records/ids.ts';
import { cardKey } from '#rules/sharedRules.ts';
import { DealIntro } from './dealIntro.ts';
import { createHokmLayout, opponentCardPose, relativeHokmSeat } from './layout.ts';
import { MyHand } from './myHand.ts';
import type { HokmTable } from './table.ts';
import { hokmBackgroundTexture, hokmCardBackTexture, loadHokmTextures } from './textures.ts';
import { Trick } from './trick.ts';

export const hokmSceneKey = 'hokm-pasoor-scene';
const hokmFeltColor = '#4a1018';

export interface HokmSceneCallbacks {
  onPlayCard: (cardId: HokmCardId) => void;
  /** True after the hakem's first cards are dealt, false when the choice of the trump ends. */
  onTrumpChoiceReady: (isReady: boolean) => void;
}

interface SceneData {
  state: HokmState;
  viewerId: UserId | null;
  callbacks: HokmSceneCallbacks;
}

const silent: HokmSceneCallbacks = { onPlayCard: () => {}, onTrumpChoiceReady: () => {} };

/**
 * Compares hands by content. Sorting first makes the order of the cards irrelevant, and a null
 * state gives null, so the first state counts as a new hand.
 */
const handKey = (state: HokmState | null) => state && sortHokmHand(state.myHand).map(cardKey).join();

/** Draws the latest state and plays cards that the viewer drags out of the hand. */
export class HokmScene extends Scene {
  /**
   * The hand, the trick and the intro keep a reference to this one object, so updates change its
   * fields and must not replace it. It is declared before them because their initializers read it.
   * The layout of 360 by 640 is provisional until the first #resize.
   */
  readonly #table: HokmTable = {
    scene: this,
    layout: createHokmLayout(360, 640, 1),
    state: null,
    viewerId: null,
    isGathering: false,
  };
  #callbacks = silent;
  #background: GameObjects.Image | null = null;
  #label: GameObjects.Text | null = null;
  #wake = () => {};
  #opponentCards: GameObjects.Image[] = [];
  readonly #hand = new MyHand(this.#table, (cardId, sprite) => this.#playCard(cardId, sprite));
  readonly #trick = new Trick(this.#table, () => this.#drawAll());
  readonly #intro = new DealIntro(this.#table, (isReady) => this.#callbacks.onTrumpChoiceReady(isReady));

  constructor() {
    super(hokmSceneKey);
  }

  /** Phaser creates the scene asynchronously after the game. */
  init({ callbacks, state, viewerId }: Partial<SceneData>) {
    // Phaser also starts a configured scene without data; then the table and the callbacks stay as
    // they are.
    if (!state || !callbacks) return;
    Object.assign(this.#table, { state, viewerId });
    this.#callbacks = callbacks;
  }

  preload() {
    loadHokmTextures(this);
  }

  create() {
    const fontSize = `${Math.round(13 * getSceneUiDpr(this))}px`;
    this.cameras.main.setBackgroundColor(hokmFeltColor);
    this.#background = this.add.image(0, 0, hokmBackgroundTexture).setOrigin(0).setDepth(0);
    this.#label = this.add
      .text(0, 0, '', {
        fontFamily: 'Vazirmatn Variable, Tahoma, Arial, sans-serif',
        fontSize,
        fontStyle: 'bold',
        color: '#ffffffcc',
      })
      .setOrigin(0.5)
      .setDepth(50);
    // The scale manager belongs to the game and outlives the scene, so this listener is removed by
    // hand below.
    this.scale.on(Scale.Events.RESIZE, this.#resize, this);
    this.input.on('pointerdown', (pointer: Input.Pointer) => this.#hand.press(pointer));
    this.input.on('pointermove', (pointer: Input.Pointer) => this.#hand.drag(pointer));
    this.input.on('pointerup', (pointer: Input.Pointer) => this.#hand.release(pointer));
    this.events.once('destroy', () => {
      this.scale.off(Scale.Events.RESIZE, this.#resize, this);
      this.#trick.stop();
      this.#intro.clear();
    });
    // Sets the real layout first, so the intro does not start from the provisional one.
    this.#resize();
    this.#intro.sync();
    this.#wake = restWhileStill(this.game, () => {
      const { isGathering } = this.#table;
      // The flag counts besides the tweens because a gathered trick stays until a timer ends, even
      // if nothing moves any more.
      const isMoving = isGathering || this.#intro.isDealing || this.tweens.getTweens().length > 0;
      // While cards are on their way, a touch could miss the one it is meant for.
      this.game.canvas.ariaBusy = String(isMoving);
      return isMoving;
    });
  }

  syncFromBoard({ callbacks, state, viewerId }: SceneData) {
    this.#wake();
    const before = this.#table.state;
    Object.assign(this.#table, { state, viewerId });
    this.#callbacks = callbacks;
    // `create` draws the latest state once the textures have loaded.
    if (!this.#label) return;
    // Has to come before the trick is drawn: it needs the cards still recorded from the previous
    // state, which draw would replace.
    this.#trick.gatherIfComplete();
    this.#intro.sync();
    if (this.#table.isGathering || !this.#intro.isIdle) return this.#clearForDeal();

    this.#drawOpponents();
    // The hand is redrawn when its cards or the phase have changed; other changes, such as the
    // next turn, go to update.
    const isNewHand = handKey(before) !== handKey(state) || before?.phase !== state.phase;
    if (isNewHand) this.#hand.draw(before?.phase === 'choosing_trump' && state.phase === 'playing');
    else this.#hand.update();
    const isNewPlay = before !== null && before.lastPlay?.playedAt !== state.lastPlay?.playedAt;
    this.#trick.draw(isNewPlay);
    this.#drawLabel();
  }

  /** Animates the card before the server confirms the move. */
  #playCard(cardId: HokmCardId, sprite: GameObjects.Image): boolean {
    const { state, viewerId } = this.#table;
    const now = new Date(getServerNow()).toISOString();
    const predicted = state && viewerId && predictHokmPlay(state, viewerId, cardId, now);
    if (!predicted) return false;
    this.#table.state = predicted;
    this.#hand.draw();
    // An empty trick means that this card completed it. The dropped sprite is then destroyed,
    // because gathering lays all the cards anew, the last one from lastPlay; otherwise the trick
    // takes the sprite over.
    if (predicted.currentTrick.length > 0) {
      this.#trick.join(sprite, predicted.currentTrick);
    } else {
      sprite.destroy();
      this.#trick.gatherIfComplete();
    }
    this.#drawLabel();
    this.#callbacks.onPlayCard(cardId);
    return true;
  }

  #resize() {
    const { height, width } = this.scale;
    const { h, w } = this.#table.layout;
    // Skips a repeated size. The picture's width is compared as well, since a canvas of exactly
    // 360 by 640 matches the provisional layout before anything has been placed.
    if (this.#background?.displayWidth === width && w === width && h === height) return;
    this.#table.layout = createHokmLayout(width, height, getSceneUiDpr(this));
    const { tableCx, tableCy } = this.#table.layout;
    // Scaled to the canvas width; top and bottom are cropped equally.
    const pictureHeight = (2400 * width) / 1080;
    // A canvas of 360 by 640 gives a picture 800 high at y = -80, so 80 are cut off at the top and
    // at the bottom.
    this.#background?.setDisplaySize(width, pictureHeight).setPosition(0, (height - pictureHeight) / 2);
    this.#label?.setPosition(tableCx, tableCy);
    if (this.#intro.isIdle) this.#drawAll();
    else this.#intro.skip();
  }

  #drawAll() {
    if (!this.#intro.isIdle) return;
    this.#drawOpponents();
    this.#hand.draw();
    // Trick.draw skips a trick it already shows, so clearing forces new positions after a resize.
    // Cards being gathered are left to their timer.
    if (!this.#table.isGathering) this.#trick.clear();
    this.#trick.draw(false);
    this.#drawLabel();
  }

  /** Removes the previous match's cards before a new deal. */
  #clearForDeal() {
    this.#drawLabel();
    if (this.#intro.isIdle) return;
    this.#hand.clear();
    if (!this.#table.isGathering) this.#trick.clear();
    this.#clearOpponents();
  }

  #clearOpponents() {
    for (const card of this.#opponentCards) card.destroy();
    this.#opponentCards = [];
  }

  #drawOpponents() {
    const { layout, state, viewerId } = this.#table;
    this.#clearOpponents();
    if (state?.phase !== 'playing') return;
    for (const player of state.players) {
      const seat = relativeHokmSeat(player, state.players, viewerId);
      if (seat === 0) continue;
      for (let index = 0; index < player.handCount; index += 1) {
        const { angle, x, y } = opponentCardPose(layout, seat, index, player.handCount);
        const card = this.add
          .image(x, y, hokmCardBackTexture)
          .setAngle(angle)
          .setDepth(20 + index);
        this.#opponentCards.push(card.setDisplaySize(layout.oppCardW, layout.oppCardH));
      }
    }
  }

  #drawLabel() {
    const { isGathering, state } = this.#table;
    const isShown =
      state?.phase === 'playing' && state.currentTrick.length === 0 && !isGathering && this.#intro.isIdle;
    this.#label?.setText(isShown ? 'دست جدید' : '');
  }
}

/** Size and scaling are set by the canvas host. */
export const createHokmGameConfig = (): Types.Core.GameConfig => ({
  type: AUTO,
  backgroundColor: hokmFeltColor,
  scene: [HokmScene],
  // Transparent borders already smooth the cards; antialiasing the whole canvas would be slower than all drawing.
  render: { antialias: true, antialiasGL: false, mipmapFilter: 'LINEAR_MIPMAP_LINEAR' },
  input: { activePointers: 2 },
});

export function syncHokmScene(game: Game, data: SceneData) {
  // Until Phaser has set up the scene this finds nothing, and start carries the data to init
  // instead.
  const scene = game.scene.getScene(hokmSceneKey);
  if (scene instanceof HokmScene) scene.syncFromBoard(data);
  else game.scene.start(hokmSceneKey, data);
}
