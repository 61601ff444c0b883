import { Loader, type Scene } from 'phaser';
import { cardBackAssetKey, cardFaceAssetKey, prepareCardAtlas } from '#cosmetics/cardAtlas.ts';
import { loadImageCanvas } from '#media/assetManager.ts';
import { loadPatiently, mostTries } from '#media/patientLoad.ts';
import { createHokmDeck, type HokmCard } from '#rules/hokm/cards.ts';
import { cardKey } from '#rules/sharedRules.ts';
import { hokmBackgroundUrl } from './game.ts';

export const hokmBackgroundTexture = 'hokm_background';
export const hokmCardBackTexture = 'hokm_card_back';
export const hokmCardTextureKey = (card: HokmCard) => `hokm_${cardKey(card)}`;

const nextPowerOfTwo = (length: number) => 2 ** Math.ceil(Math.log2(length));

/** Transparent border of a card in canvas pixels. It smooths the edges of rotated cards. */
const rim = 1;

/** Mipmaps, which keep small cards sharp, are created only for textures with such sizes. */
function padToPowerOfTwo(picture: HTMLCanvasElement): HTMLCanvasElement {
  const padded = document.createElement('canvas');
  padded.width = nextPowerOfTwo(picture.width + 2 * rim);
  padded.height = nextPowerOfTwo(picture.height + 2 * rim);
  padded.getContext('2d')?.drawImage(picture, rim, rim);
  return padded;
}

/** Shows the upper left part of a canvas. Phaser's `addCanvas` would read back all its pixels, which takes long. */
function register(
  { textures }: Scene,
  key: string,
  canvas: HTMLCanvasElement,
  width: number,
  height: number,
) {
  if (!textures.exists(key)) textures.create(key, canvas)?.add('__BASE', 0, 0, 0, width, height);
}

async function registerTextures(scene: Scene, isGone: () => boolean) {
  const loadCards = async () => {
    await prepareCardAtlas();
    const backKey = cardBackAssetKey();
    const faces = createHokmDeck().map((card) => [hokmCardTextureKey(card), cardFaceAssetKey(card)] as const);
    const keys = [[hokmCardBackTexture, backKey] as const, ...faces];
    return Promise.all(keys.map(async ([key, asset]) => [key, await loadImageCanvas(asset)] as const));
  };
  const [background, cards] = await Promise.all([loadImageCanvas(hokmBackgroundUrl), loadCards()]);
  if (isGone()) return;
  register(scene, hokmBackgroundTexture, background, background.width, background.height);
  for (const [key, picture] of cards) {
    register(scene, key, padToPowerOfTwo(picture), picture.width + 2 * rim, picture.height + 2 * rim);
  }
}

/** Lets Phaser's loader wait for the textures. The scene is also created when they fail to load. */
class TextureJob extends Loader.File {
  readonly #scene: Scene;

  constructor(scene: Scene) {
    super(scene.load, {
      type: 'hokmBundle',
      key: 'hokm-bundle-textures',
      url: hokmBackgroundUrl,
      cache: false,
    });
    this.#scene = scene;
  }

  override load() {
    this.state = Loader.FILE_LOADING;
    let isGone = false;
    this.#scene.events.once('destroy', () => {
      isGone = true;
    });
    const load = () => registerTextures(this.#scene, () => isGone);
    loadPatiently(load, (failures) => !isGone && failures < mostTries).then(
      () => this.loader.nextFile(this, true),
      () => this.loader.nextFile(this, false),
    );
  }
}

export function loadHokmTextures(scene: Scene) {
  scene.load.addFile(new TextureJob(scene));
}
