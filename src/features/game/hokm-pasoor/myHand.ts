import type { GameObjects, Input } from 'phaser';
import { getPlayableHokmCards, type HokmCard, type HokmCardId, sortHokmHand } from '#rules/hokm/cards.ts';
import { cardKey } from '#rules/sharedRules.ts';
import { type CardPose, liftedRise, myCardPose, openHandScale, playableRise } from './layout.ts';
import { type HokmTable, isMyTurn } from './table.ts';
import { hokmCardTextureKey } from './textures.ts';

const unplayableTint = 0xaaaaaa;
/** Minimum drag distance that plays a card, in CSS pixels: upward, and in any direction. */
const playDistance = { up: 70, any: 100 };
/** Maximum movement of a tap, in CSS pixels. */
const tapDistance = 8;
const draggedDepth = 500;

interface HokmHandCard {
  id: HokmCardId;
  sprite: GameObjects.Image;
  /** Position of the card while it is neither lifted nor dragged. */
  base: CardPose;
  isPlayable: boolean;
}

interface Drag {
  card: HokmHandCard;
  pointerId: number;
  /** Start positions of the pointer and the card. */
  start: { x: number; y: number };
  origin: { x: number; y: number };
  wasLifted: boolean;
}

/** A card that was pressed while the last trick was being gathered. */
interface EarlyPress {
  id: HokmCardId;
  pointer: Input.Pointer;
  /** Tells this press from a later one of the same pointer. */
  downTime: number;
  /** Position of the card under the finger. */
  origin: { x: number; y: number };
}

/** Cards that cannot be played yet receive no events from Phaser. */
function covers({ angle, displayHeight, displayWidth, x, y }: GameObjects.Image, point: Input.Pointer) {
  const turn = (-angle * Math.PI) / 180;
  const [dx, dy] = [point.x - x, point.y - y];
  const across = dx * Math.cos(turn) - dy * Math.sin(turn);
  const along = dx * Math.sin(turn) + dy * Math.cos(turn);
  return Math.abs(across) <= displayWidth / 2 && Math.abs(along) <= displayHeight / 2;
}

type Play = (id: HokmCardId, sprite: GameObjects.Image) => boolean;

/** The viewer's own cards: a tap lifts one, only a drag plays it. */
export class MyHand {
  readonly #table: HokmTable;
  /** Returns true if the card may be played; the caller then no longer owns its sprite. */
  readonly #play: Play;
  #cards: HokmHandCard[] = [];
  #drag: Drag | null = null;
  #earlyPress: EarlyPress | null = null;
  #liftedId: HokmCardId | null = null;

  constructor(table: HokmTable, play: Play) {
    this.#table = table;
    this.#play = play;
  }

  get #isOpen() {
    return isMyTurn(this.#table) && this.#table.state?.phase === 'playing';
  }

  get #scale() {
    return this.#isOpen ? openHandScale : 1;
  }

  clear() {
    for (const { sprite } of this.#cards) sprite.destroy();
    this.#cards = [];
    this.#drag = null;
  }

  /** `isDealt`: the cards have just been dealt and appear one by one. */
  draw(isDealt = false) {
    const { layout, scene, state } = this.#table;
    this.clear();
    const hand = state?.phase === 'playing' ? sortHokmHand(state.myHand) : [];
    this.#forgetLifted(hand);
    this.#cards = hand.map((card, index) => {
      const sprite = scene.add.image(0, 0, hokmCardTextureKey(card));
      sprite.setDisplaySize(layout.myCardW, layout.myCardH);
      const drawn: HokmHandCard = {
        id: cardKey(card),
        sprite,
        base: this.#poseOf(index, hand.length),
        isPlayable: false,
      };
      sprite.on('pointerdown', (pointer: Input.Pointer) => this.#take(drawn, pointer));
      return drawn;
    });
    this.#markPlayable();
    for (const [index, card] of this.#cards.entries()) {
      const { sprite } = card;
      const rest = this.#restOf(card);
      sprite.setPosition(rest.x, rest.y).setAngle(rest.angle).setScale(rest.scaleX, rest.scaleY);
      if (!isDealt) continue;
      sprite.setScale(0.3 * rest.scaleX, 0.3 * rest.scaleY).setAlpha(0);
      scene.tweens.add({
        targets: sprite,
        scaleX: rest.scaleX,
        scaleY: rest.scaleY,
        alpha: 1,
        duration: 280,
        delay: 40 * index,
        ease: 'Back.easeOut',
      });
    }
    this.#takeEarlyPress();
  }

  /** Updates the existing cards when the turn or the trick has changed. */
  update() {
    const { state } = this.#table;
    this.#forgetLifted(state?.myHand ?? []);
    this.#markPlayable();
    for (const card of this.#cards) {
      if (card !== this.#drag?.card) this.#moveToRest(card, 220);
    }
  }

  /** Every press on the canvas. */
  press(pointer: Input.Pointer) {
    if (!this.#table.isGathering) return;
    const card = this.#cards.filter(({ sprite }) => covers(sprite, pointer)).at(-1);
    // Another finger beside the cards does not end the press.
    if (!card) return;
    const { downTime } = pointer;
    this.#earlyPress = { id: card.id, pointer, downTime, origin: { x: card.sprite.x, y: card.sprite.y } };
  }

  drag(pointer: Input.Pointer) {
    if (pointer.id !== this.#drag?.pointerId) return;
    const { card, origin, start } = this.#drag;
    const [dx, dy] = [pointer.x - start.x, pointer.y - start.y];
    const size = this.#sizeOf(card);
    card.sprite
      .setPosition(origin.x + dx, origin.y + dy)
      .setAngle(card.base.angle + (0.05 * dx) / this.#table.layout.unit)
      .setScale(1.08 * size.scaleX, 1.08 * size.scaleY);
  }

  release(pointer: Input.Pointer) {
    if (pointer.id !== this.#drag?.pointerId) return;
    const { card, start, wasLifted } = this.#drag;
    const { unit } = this.#table.layout;
    const [dx, dy] = [(pointer.x - start.x) / unit, (pointer.y - start.y) / unit];
    const travel = Math.hypot(dx, dy);
    this.#drag = null;
    // A card that was held when the time ran out must not open the next trick.
    const mayPlay = !pointer.wasCanceled && !this.#table.isGathering;
    const isPlay = mayPlay && (dy < -playDistance.up || travel > playDistance.any);
    if (isPlay) {
      const { scaleX, scaleY } = this.#sizeOf(card);
      card.sprite.setScale(scaleX, scaleY);
      card.sprite.disableInteractive();
      // The trick takes over the played card's sprite, so the hand must not destroy it.
      const held = this.#cards;
      this.#cards = held.filter((other) => other !== card);
      if (this.#play(card.id, card.sprite)) return;
      this.#cards = held;
    }
    // A second tap puts a lifted card back.
    this.#liftedId = card.isPlayable && !(wasLifted && travel < tapDistance) ? card.id : null;
    this.#markPlayable();
    this.#moveToRest(card, 180);
  }

  #take(card: HokmHandCard, pointer: Input.Pointer) {
    if (!card.isPlayable || this.#drag || this.#table.isGathering) return;
    const lifted = this.#cards.find(({ id }) => id === this.#liftedId);
    const wasLifted = lifted === card;
    this.#liftedId = null;
    if (lifted && !wasLifted) this.#moveToRest(lifted, 180);
    const { sprite } = card;
    this.#table.scene.tweens.killTweensOf(sprite);
    sprite.setDepth(draggedDepth);
    this.#drag = {
      card,
      pointerId: pointer.id,
      start: { x: pointer.x, y: pointer.y },
      origin: { x: sprite.x, y: sprite.y },
      wasLifted,
    };
  }

  /** A finger that has held a card since the last trick was gathered begins to pull it. */
  #takeEarlyPress() {
    const early = this.#earlyPress;
    if (!early || this.#table.isGathering) return;
    this.#earlyPress = null;
    const { downTime, id, origin, pointer } = early;
    const card = this.#cards.find((held) => held.id === id);
    if (!card || !pointer.isDown || pointer.downTime !== downTime) return;
    this.#take(card, pointer);
    if (this.#drag?.card !== card) return;
    this.#drag = { ...this.#drag, start: { x: pointer.downX, y: pointer.downY }, origin };
    this.drag(pointer);
  }

  #forgetLifted(hand: readonly HokmCard[]) {
    const isHeld = hand.some((card) => cardKey(card) === this.#liftedId);
    if (!this.#isOpen || !isHeld) this.#liftedId = null;
  }

  #poseOf(index: number, count: number): CardPose {
    return myCardPose(this.#table.layout, this.#isOpen, index, count);
  }

  #markPlayable() {
    const { layout, state } = this.#table;
    const isOpen = this.#isOpen;
    const playable = isOpen && state ? getPlayableHokmCards(state.myHand, state.currentTrick) : [];
    const ids = new Set(playable.map(cardKey));
    const raised = playableRise(layout);
    for (const [index, card] of this.#cards.entries()) {
      card.isPlayable = ids.has(card.id);
      const { angle, x, y } = this.#poseOf(index, this.#cards.length);
      card.base = { x, y: card.isPlayable ? y - raised : y, angle };
      card.sprite.setTint(isOpen && !card.isPlayable ? unplayableTint : 0xffffff);
      // Cards keep their order, so that no playable card covers a neighbour's rank.
      if (card !== this.#drag?.card) card.sprite.setDepth(100 + index);
      if (card.isPlayable) card.sprite.setInteractive({ useHandCursor: true });
      else card.sprite.disableInteractive();
    }
  }

  #sizeOf({ sprite }: HokmHandCard) {
    const { myCardH, myCardW } = this.#table.layout;
    const scale = this.#scale;
    return { scaleX: (scale * myCardW) / sprite.width, scaleY: (scale * myCardH) / sprite.height };
  }

  #restOf(card: HokmHandCard) {
    const { angle, x, y } = card.base;
    return {
      x,
      y: card.id === this.#liftedId ? y - liftedRise(this.#table.layout) : y,
      angle,
      ...this.#sizeOf(card),
    };
  }

  #moveToRest(card: HokmHandCard, duration: number) {
    const { tweens } = this.#table.scene;
    tweens.killTweensOf(card.sprite);
    card.sprite.setDepth(100 + this.#cards.indexOf(card)).setAlpha(1);
    tweens.add({ targets: card.sprite, ...this.#restOf(card), duration, ease: 'Quad.easeOut' });
  }
}
