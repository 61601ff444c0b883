import { defaultItemImage } from '#cosmetics/itemImages.ts';
import { defaultTableArenaSkinItem } from '#rules/items.ts';
import type { GameItemChoices } from './gameLobby.ts';

/** All games with characters show the one that is chosen here. */
export const characterChoice: GameItemChoices = {
  gameSlug: defaultTableArenaSkinItem.gameSlug,
  label: 'انتخاب کاراکتر',
  choices: [
    {
      slot: 'skin',
      title: 'انتخاب کاراکتر',
      defaultName: 'کاراکتر پیش‌فرض',
      defaultImage: defaultItemImage('skin'),
    },
  ],
  shopHint: 'از فروشگاه می‌توانید کاراکتر بخرید.',
};
