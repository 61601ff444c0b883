import { chessDefaultItem, iceFrameItemId, lavaFrameItemId } from './items.ts';

/** Source path of each item's picture; items without a row show their game's cover. */
export const itemPictures = {
  football_disc_star_yellow: 'src/assets/shop/football/disc-star-yellow.png',
  football_disc_pixel_galaxy: 'src/assets/shop/football/disc-pixel-galaxy.png',
  football_disc_red_shadow_rook: 'src/assets/shop/football/disc-red-shadow-rook.png',
  football_disc_blue_hexagon: 'src/assets/shop/football/disc-blue-hexagon.png',
  football_disc_blue_capsule: 'src/assets/shop/football/disc-blue-capsule.png',
  football_disc_blue_star: 'src/assets/shop/football/disc-blue-star.png',
  football_disc_blue_lines: 'src/assets/shop/football/disc-blue-lines.png',
  football_disc_neon_kitten: 'src/assets/shop/football/disc-neon-kitten.png',
  football_disc_brown_eye: 'src/assets/shop/football/disc-brown-eye.png',
  football_pitch_urban_asphalt: 'src/assets/shop/football/pitch-urban-asphalt.png',
  football_pitch_frost_ice: 'src/assets/shop/football/pitch-frost-ice.png',
  football_pitch_glass_over_city: 'src/assets/shop/football/pitch-glass-over-city.png',
  football_pitch_sandy_beach: 'src/assets/shop/football/pitch-sandy-beach.png',
  hokm_pasoor_cards_royal: 'src/assets/shop/hokm-pasoor/cards-royal.png',
  hokm_pasoor_cards_midnight: 'src/assets/shop/hokm-pasoor/cards-midnight.png',
  table_arena_skin_default: 'src/assets/shop/table-arena/default.png',
  chess_skin_marble: 'src/assets/shop/chess/marble.png',
  chess_skin_grass: 'src/assets/shop/chess/grass.png',
  chess_skin_pixel: 'src/assets/shop/chess/pixel.png',
  chess_skin_red_stone: 'src/assets/shop/chess/red-stone.png',
  table_arena_skin_hmost: 'src/assets/shop/table-arena/hmost.png',
  table_arena_skin_fireman: 'src/assets/shop/table-arena/fireman.png',
  table_arena_skin_bmodk: 'src/assets/shop/table-arena/bmodk.png',
  table_arena_skin_bfori: 'src/assets/shop/table-arena/bfori.png',
  table_arena_skin_vbmybox: 'src/assets/shop/table-arena/vbmybox.png',
  table_arena_skin_cwmyhb1: 'src/assets/shop/table-arena/cwmyhb1.png',
  table_arena_skin_dwmolc2: 'src/assets/shop/table-arena/dwmolc2.png',
  table_arena_skin_pahlavan: 'src/assets/shop/table-arena/further.png',
  table_arena_skin_hmycm: 'src/assets/shop/table-arena/hmycm.png',
  table_arena_skin_sbmyri: 'src/assets/shop/table-arena/sbmyri.png',
  table_arena_skin_cwmyhb2: 'src/assets/shop/table-arena/cwmyhb2.png',
  table_arena_skin_ice_mummy: 'src/assets/shop/table-arena/ice-mummy.png',
  table_arena_skin_lava_mummy: 'src/assets/shop/table-arena/lava-mummy.png',
  table_arena_skin_aqua_wave: 'src/assets/shop/table-arena/aqua-wave.png',
  table_arena_skin_aqua_wave_uv: 'src/assets/shop/table-arena/aqua-wave-uv.png',
  [iceFrameItemId]: 'src/assets/shop/avatar-frame/ice.webp',
  [lavaFrameItemId]: 'src/assets/shop/avatar-frame/lava.webp',
  [chessDefaultItem.id]: 'src/assets/shop/chess/default.png',
} as const;

/** Pictures of slots without a selected item. */
export const defaultSlotPictures = {
  pitch: 'src/assets/shop/football/pitch-default.png',
  cards: 'src/assets/shop/hokm-pasoor/cards-default.png',
  skin: 'src/assets/shop/table-arena/slot-default.png',
  disc: 'src/assets/shop/football/disc-default.png',
} as const;

/** Source path of the same picture for large views; only items that players can get have one. */
export const largePictureOf = (source: string) =>
  source.replace('/shop/', '/shop/large/').replace(/\.\w+$/, '.webp');
