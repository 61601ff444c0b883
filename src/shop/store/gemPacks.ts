/*
 * Defines the gem packs on sale, which the store shows in the order of this array.
 */
import { mediaUrl } from '#media/mediaUrl.ts';

export interface GemPack {
  id: number;
  gems: number;
  /**
   * Identifies the pack in the payment request, so it has to match a product that the server
   * knows.
   */
  productKey: string;
  /** Display text only: the server's order determines the amount. */
  price: string;
  picture: string;
}

/**
 * Each id serves as a React key in the store and must be unique. Changing gems alone alters the
 * card's text, not what is ordered.
 */
export const gemPacks: readonly GemPack[] = [
  {
    id: 1,
    gems: 80,
    productKey: 'gems_80',
    price: '89 تومان',
    picture: mediaUrl('src/assets/shop/gems-1.webp'),
  },
  {
    id: 2,
    gems: 260,
    productKey: 'gems_260',
    price: '219 تومان',
    picture: mediaUrl('src/assets/shop/gems-2.webp'),
  },
  {
    id: 3,
    gems: 550,
    productKey: 'gems_550',
    price: '399 تومان',
    picture: mediaUrl('src/assets/shop/gems-3.webp'),
  },
  {
    id: 4,
    gems: 1200,
    productKey: 'gems_1200',
    price: '799 تومان',
    picture: mediaUrl('src/assets/shop/gems-4.webp'),
  },
  {
    id: 5,
    gems: 2500,
    productKey: 'gems_2500',
    price: '1,499 تومان',
    picture: mediaUrl('src/assets/shop/gems-5.webp'),
  },
  {
    id: 6,
    gems: 5500,
    productKey: 'gems_5500',
    price: '2,990 تومان',
    picture: mediaUrl('src/assets/shop/gems-6.webp'),
  },
];
