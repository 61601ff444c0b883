/*
 * Plays the opening of a match on the Phaser table while the trump is being chosen. Card backs fly
 * into a pile, the top four go to the hakem, and then the trump chooser is told that it may
 * appear. sync() starts a run when the deal's key changes and does nothing while it stays the
 * same. The steps are moved on by timers, while tweens just move the sprites. clear() ends a run
 * at any step and comes before each new one.
 */
import type { GameObjects } from 'phaser';
import type { HokmState } from '#rules/hokm/hokm.ts';
import { hokmDealTiming, hokmDeckIntroMs } from './dealTiming.ts';
import { type CardPose, relativeHokmSeat, seatAnchor } from './layout.ts';
import type { HokmTable } from './table.ts';
import { hokmCardBackTexture, hokmCardTextureKey } from './textures.ts';

/**
 * The 52 pile cards take depths 30 to 81, so the hakem's cards, from 220 up, lie above them.
 */
const pileDepth = 30;
const hakemDepth = 220;

/**
 * Tells one deal from the next, even with the same hakem, by the start time of the turn. The deck
 * count is used when there is no start time.
 */
const dealIntroMatchKey = ({ deckCount, hakemUserId, turnStartedAt }: HokmState) =>
  `${hakemUserId}:${turnStartedAt ?? deckCount}`;

/** Random offset from `-reach` to `reach`. */
const spread = (reach: number) => (2 * Math.random() - 1) * reach;

/** Animates the deck, then the deal of the hakem's first four cards. */
export class DealIntro {
  readonly #table: HokmTable;
  /** Called with true when the trump can be chosen, and with false afterwards. */
  readonly #tellReady: (isReady: boolean) => void;
  /**
   * Key of the deal on the table, or null after clear().
   */
  #key: string | null = null;
  /**
   * Runs idle, deck, hakem, ready; skip() jumps straight to ready.
   */
  #step: 'idle' | 'deck' | 'hakem' | 'ready' = 'idle';
  /**
   * Holds all 52 cards during the flight and 48 once the hakem has his four.
   */
  #pile: GameObjects.Image[] = [];
  #hakemCards: GameObjects.Image[] = [];
  #timers: ReturnType<typeof setTimeout>[] = [];

  constructor(table: HokmTable, tellReady: (isReady: boolean) => void) {
    this.#table = table;
    this.#tellReady = tellReady;
  }

  get isIdle() {
    return this.#step === 'idle';
  }

  get isDealing() {
    return this.#step === 'deck' || this.#step === 'hakem';
  }

  get #isHakem() {
    const { state, viewerId } = this.#table;
    // The null check keeps a viewer without an id from counting as the hakem.
    return viewerId !== null && state?.hakemUserId === viewerId;
  }

  sync() {
    const { state } = this.#table;
    if (state?.phase !== 'choosing_trump') {
      // After the first clear() the key is null, so later calls outside this phase do not report
      // false again.
      if (this.#key !== null) this.clear();
      return;
    }
    const key = dealIntroMatchKey(state);
    if (key === this.#key) return;
    // clear() also resets the key and the step, so both must be set after it.
    this.clear();
    this.#key = key;
    this.#step = 'deck';
    this.#flyDeck();
  }

  /** Shows the end of the deal without animation, after a resize. */
  skip() {
    const { layout, state } = this.#table;
    if (state?.phase !== 'choosing_trump') return;
    this.clear();
    // Storing the key keeps the next sync() from starting the animation over the finished picture.
    this.#key = dealIntroMatchKey(state);
    const { DECK_COUNT, HAKEM_COUNT } = hokmDealTiming;
    this.#pile = Array.from({ length: DECK_COUNT - HAKEM_COUNT }, (_, index) =>
      this.#addBack(
        layout.tableCx + spread(5) * layout.unit,
        layout.tableCy + spread(4) * layout.unit,
        pileDepth + index,
      ).setAngle(spread(12)),
    );
    this.#hakemCards = Array.from({ length: HAKEM_COUNT }, (_, index) => {
      const pose = this.#hakemPose(index);
      const card = this.#addBack(pose.x, pose.y, hakemDepth + index);
      return card.setDisplaySize(pose.width, pose.height).setAngle(pose.angle);
    });
    this.#becomeReady();
  }

  clear() {
    const { tweens } = this.#table.scene;
    // Timers go first, so no later step can run on destroyed cards. Tweens are killed before their
    // sprite is destroyed for the same reason.
    for (const timer of this.#timers) clearTimeout(timer);
    for (const card of [...this.#pile, ...this.#hakemCards]) {
      tweens.killTweensOf(card);
      card.destroy();
    }
    this.#timers = [];
    this.#pile = [];
    this.#hakemCards = [];
    this.#step = 'idle';
    this.#key = null;
    this.#tellReady(false);
  }

  /** Uses real time, like the hakem's turn: Phaser's clock falls behind on slow phones. */
  #after(ms: number, act: () => void) {
    this.#timers.push(setTimeout(act, ms));
  }

  #addBack(x: number, y: number, depth: number) {
    const { layout, scene } = this.#table;
    return scene.add
      .image(x, y, hokmCardBackTexture)
      .setDisplaySize(0.42 * layout.myCardW, 0.42 * layout.myCardH)
      .setDepth(depth);
  }

  #flyDeck() {
    const { layout, scene } = this.#table;
    const { DECK_COUNT, DECK_STAGGER_MS, DECK_TWEEN_MS } = hokmDealTiming;
    const { h, tableCx, tableCy, unit, w } = layout;
    this.#pile = Array.from({ length: DECK_COUNT }, (_, index) => {
      // Start points 40 CSS pixels outside the top, right, bottom and left edges. Cards take them
      // in turn, so cards 0 and 4 both come from the top.
      const edges = [
        [Math.random() * w, -40 * unit],
        [w + 40 * unit, Math.random() * h],
        [Math.random() * w, h + 40 * unit],
        [-40 * unit, Math.random() * h],
      ] as const;
      const [x, y] = edges[index % 4] ?? edges[0];
      const card = this.#addBack(x, y, pileDepth + index)
        .setAlpha(0.95)
        .setAngle(spread(20));
      scene.tweens.add({
        targets: card,
        x: tableCx + spread(7) * unit,
        y: tableCy + spread(5) * unit,
        angle: spread(14),
        duration: DECK_TWEEN_MS,
        delay: DECK_STAGGER_MS * index,
        ease: 'Cubic.easeOut',
      });
      return card;
    });
    // The last card starts at 51 × 18 = 918 ms and lands at 1218 ms, which is when the next step
    // begins.
    this.#after(hokmDeckIntroMs, () => this.#dealToHakem());
  }

  #dealToHakem() {
    const { HAKEM_COUNT, HAKEM_FLIP_MS, HAKEM_STAGGER_MS, HAKEM_TWEEN_MS } = hokmDealTiming;
    const { tweens } = this.#table.scene;
    this.#step = 'hakem';
    // Takes the last four cards, which lie on top, and removes them from the pile, so each sprite
    // stays in one list and is destroyed once.
    this.#hakemCards = this.#pile.splice(-HAKEM_COUNT);
    for (const [index, card] of this.#hakemCards.entries()) {
      // Width and height are kept out of the tween; the size is reached through the scales,
      // relative to the texture's own size.
      const { height, width, ...pose } = this.#hakemPose(index);
      card.setAlpha(1).setDepth(hakemDepth + index);
      tweens.add({
        targets: card,
        ...pose,
        scaleX: width / card.width,
        scaleY: height / card.height,
        duration: HAKEM_TWEEN_MS,
        delay: HAKEM_STAGGER_MS * index,
        ease: 'Back.easeOut',
        onComplete: () => this.#turnOver(card, index),
      });
    }
    // The fourth card lands at 3 × 130 + 340 = 730 ms. With the 40 ms margin the others are ready
    // at 770 ms, and the hakem, who also sees the flip, at 950 ms.
    const landedMs = (HAKEM_COUNT - 1) * HAKEM_STAGGER_MS + HAKEM_TWEEN_MS;
    this.#after(landedMs + 40 + (this.#isHakem ? HAKEM_FLIP_MS : 0), () => this.#becomeReady());
  }

  /** Turns a card face up for the hakem. */
  #turnOver(sprite: GameObjects.Image, index: number) {
    const { scene, state } = this.#table;
    // Other viewers, and a hakem whose hand lacks this card, keep seeing the back.
    const card = this.#isHakem ? state?.myHand[index] : undefined;
    if (!card) return;
    // Read before the card is squeezed to zero width, as the second half must grow back to it.
    const { scaleX } = sprite;
    const half = { targets: sprite, duration: hokmDealTiming.HAKEM_FLIP_MS / 2 };
    scene.tweens.add({
      ...half,
      scaleX: 0,
      ease: 'Quad.easeIn',
      // The texture changes at zero width, so the swap is not seen. Each half takes 90 ms.
      onComplete: () => {
        sprite.setTexture(hokmCardTextureKey(card));
        scene.tweens.add({ ...half, scaleX, ease: 'Quad.easeOut' });
      },
    });
  }

  /** Hides the hakem's cards, as the trump chooser shows them. */
  #becomeReady() {
    this.#step = 'ready';
    if (this.#isHakem) for (const card of this.#hakemCards) card.setVisible(false);
    this.#tellReady(true);
  }

  #hakemPose(index: number): CardPose & { width: number; height: number } {
    const { layout, state, viewerId } = this.#table;
    const { h, myCardH, myCardW, tableCx, w } = layout;
    // Centres four cards around zero: indexes 0 to 3 give -1.5, -0.5, 0.5 and 1.5.
    const step = index - 1.5;
    if (this.#isHakem) {
      const width = 0.95 * myCardW;
      return {
        x: 0.5 * w + step * 1.16 * width,
        y: 0.52 * h,
        angle: 4 * step,
        width,
        height: 0.95 * myCardH,
      };
    }
    const hakem = state?.players.find(({ id }) => id === state.hakemUserId);
    const seat = hakem && state && relativeHokmSeat(hakem, state.players, viewerId);
    // Compared with undefined because seat 0 is valid. If the hakem is not among the players, the
    // cards go below the middle of the table.
    const place = seat === undefined ? { x: tableCx, y: 0.72 * h } : seatAnchor(layout, seat ?? 0);
    return {
      x: place.x + step * 0.22 * myCardW,
      y: place.y,
      angle: 6 * step,
      width: 0.55 * myCardW,
      height: 0.55 * myCardH,
    };
  }
}
