/**
 * Holds the shop's cosmetics as compact rows and offers lookups by id and by game. When the module
 * loads, `itemsOf` turns each group of rows into full items that share a game and a slot, the
 * groups are joined into `catalogueItems`, and an id index is built from that list. The
 * declarations must keep this order, as the list uses the id constants above it and the index
 * reads the finished list. The default looks of table arena and chess stand outside the list, so
 * neither lookup returns them.
 */
export type ItemSlot = 'disc' | 'pitch' | 'cards' | 'skin' | 'avatar_frame';

/** A cosmetic item as the shop first offers it; staff can change name, price and `isActive`. */
export interface CatalogueItem {
  /**
   * Must be unique: `itemsById` keeps only the later of two items with the same id, while
   * `listCatalogueItems` would return both.
   */
  id: string;
  /** Persian. */
  name: string;
  /** The game that the item is for; `avatarFrameGameSlug` for frames. */
  gameSlug: string;
  slot: ItemSlot;
  /**
   * Inactive items have a price too, such as 80 for the default cards, so a price does not mean
   * that the item is sold.
   */
  priceGems: number;
  /** Inactive items are not sold; all but the default cards are rewards of the castle. */
  isActive: boolean;
  /** Skin id of a 3D character; for other items the picture's file name in the game's shop folder. */
  assetKey: string;
}

export const avatarFrameGameSlug = 'profile';
/**
 * This id and the next are also computed keys of `itemPictures`, which keeps the catalogue and the
 * pictures in step.
 */
export const iceFrameItemId = 'avatar_frame_ice';
export const lavaFrameItemId = 'avatar_frame_lava';
/**
 * Unlike the default looks further down, these cards are a row of the catalogue, so
 * `findCatalogueItem` finds them.
 */
export const defaultCardsItemId = 'hokm_pasoor_cards_classic';

/**
 * Leaving out the last element puts the item on sale. Both of its values make the item inactive,
 * and which of them it was is not kept in the `CatalogueItem`.
 */
type ItemRow = [
  id: string,
  name: string,
  priceGems: number,
  assetKey: string,
  availability?: 'reward' | 'default',
];

function itemsOf(gameSlug: string, slot: ItemSlot, rows: ItemRow[]): CatalogueItem[] {
  // A row that ends in 'reward' has an `availability`, so `isActive` becomes false; a row of four
  // elements gives true.
  return rows.map(([id, name, priceGems, assetKey, availability]) => ({
    id,
    name,
    gameSlug,
    slot,
    priceGems,
    isActive: availability === undefined,
    assetKey,
  }));
}

/** Every item of the shop, in display order. */
export const catalogueItems: readonly CatalogueItem[] = [
  ...itemsOf('table_arena', 'skin', [
    ['table_arena_skin_hmost', 'ملوان', 220, 'hmost'],
    ['table_arena_skin_fireman', 'آتش‌نشان', 260, 'fireman'],
    ['table_arena_skin_bmodk', 'آشپز', 220, 'bmodk'],
    ['table_arena_skin_bfori', 'باغبان', 220, 'bfori'],
    ['table_arena_skin_vbmybox', 'بوکسور', 300, 'vbmybox'],
    ['table_arena_skin_cwmyhb1', 'کاوشگر', 320, 'cwmyhb1'],
    ['table_arena_skin_dwmolc2', 'کارآگاه', 350, 'dwmolc2'],
    ['table_arena_skin_pahlavan', 'پهلوان', 400, 'pahlavan'],
    ['table_arena_skin_hmycm', 'فضانورد', 450, 'hmycm'],
    ['table_arena_skin_sbmyri', 'شوالیه', 450, 'sbmyri'],
    ['table_arena_skin_cwmyhb2', 'دزد دریایی', 380, 'cwmyhb2'],
    ['table_arena_skin_ice_mummy', 'مومیایی یخی', 700, 'ice_mummy'],
    ['table_arena_skin_lava_mummy', 'مومیایی مذاب', 800, 'lava_mummy', 'reward'],
    ['table_arena_skin_aqua_wave', 'موج آبی', 600, 'aqua_wave'],
    ['table_arena_skin_aqua_wave_uv', 'موج شماره‌دار', 500, 'aqua_wave_uv'],
  ]),
  ...itemsOf('chess', 'skin', [
    ['chess_skin_marble', 'شطرنج مرمری', 250, 'marble.png'],
    ['chess_skin_grass', 'شطرنج چمنزار', 350, 'grass.png'],
    ['chess_skin_pixel', 'شطرنج پیکسلی', 200, 'pixel.png'],
    ['chess_skin_red_stone', 'شطرنج سنگ سرخ', 300, 'red-stone.png', 'reward'],
  ]),
  ...itemsOf('hokm_pasoor', 'cards', [
    // Looks like the cards that everybody has.
    [defaultCardsItemId, 'دسته کلاسیک', 80, 'cards-default.png', 'default'],
    ['hokm_pasoor_cards_royal', 'دسته سلطنتی', 280, 'cards-royal.png'],
    ['hokm_pasoor_cards_midnight', 'دسته نیمه‌شب', 280, 'cards-midnight.png'],
  ]),
  ...itemsOf('football', 'disc', [
    ['football_disc_star_yellow', 'مهره ستاره زرد', 120, 'disc-star-yellow.png'],
    ['football_disc_pixel_galaxy', 'مهره کهکشان پیکسلی', 180, 'disc-pixel-galaxy.png'],
    ['football_disc_red_shadow_rook', 'مهره رخ با سایه سرخ', 160, 'disc-red-shadow-rook.png'],
    ['football_disc_blue_hexagon', 'مهره شش‌ضلعی آبی', 100, 'disc-blue-hexagon.png'],
    ['football_disc_blue_capsule', 'مهره کپسول آبی', 100, 'disc-blue-capsule.png', 'reward'],
    ['football_disc_blue_star', 'مهره ستاره آبی', 120, 'disc-blue-star.png'],
    ['football_disc_blue_lines', 'مهره خط‌های آبی', 80, 'disc-blue-lines.png', 'reward'],
    ['football_disc_neon_kitten', 'مهره بچه‌گربه نئونی', 200, 'disc-neon-kitten.png'],
    ['football_disc_brown_eye', 'مهره چشم قهوه‌ای', 140, 'disc-brown-eye.png', 'reward'],
  ]),
  ...itemsOf('football', 'pitch', [
    ['football_pitch_urban_asphalt', 'زمین آسفالت شهری', 240, 'pitch-urban-asphalt.png'],
    ['football_pitch_frost_ice', 'زمین یخ‌زده', 300, 'pitch-frost-ice.png'],
    ['football_pitch_glass_over_city', 'زمین شیشه‌ای روی شهر', 420, 'pitch-glass-over-city.png', 'reward'],
    ['football_pitch_sandy_beach', 'زمین ساحل شنی', 260, 'pitch-sandy-beach.png'],
  ]),
  ...itemsOf(avatarFrameGameSlug, 'avatar_frame', [
    [iceFrameItemId, 'فریم یخ', 350, 'ice.webp'],
    [lavaFrameItemId, 'فریم مذاب', 350, 'lava.webp'],
  ]),
];

/** The default looks, which everybody has; they are not sold and mean "nothing selected". */
export const defaultTableArenaSkinItem = {
  id: 'table_arena_skin_default',
  name: 'کاراکتر پیش‌فرض',
  gameSlug: 'table_arena',
  slot: 'skin',
} as const;
/**
 * Its id is a key of `itemPictures`, and `as const` keeps that key a literal type. Without
 * `priceGems` and `isActive` it is no `CatalogueItem`.
 */
export const chessDefaultItem = {
  id: 'chess_skin_default',
  name: 'شطرنج پیش‌فرض',
  gameSlug: 'chess',
  slot: 'skin',
  assetKey: 'default.png',
} as const;

/**
 * Built once from the list above, so it holds the same item objects, not copies.
 */
const itemsById = new Map(catalogueItems.map((item) => [item.id, item]));

/**
 * Undefined for an unknown id, and also for 'chess_skin_default' and 'table_arena_skin_default'.
 */
export function findCatalogueItem(itemId: string): CatalogueItem | undefined {
  return itemsById.get(itemId);
}

/**
 * Keeps the display order and mixes slots: 'football' gives nine discs and then four pitches. A
 * game without items gives an empty array.
 */
export function listCatalogueItems(gameSlug: string): CatalogueItem[] {
  return catalogueItems.filter((item) => item.gameSlug === gameSlug);
}
