/*
 * Renders the trump choice as a status banner plus, for the hakem, a row of card buttons. A click
 * passes on the suit of that card and nothing else, so two cards of one suit give the same choice.
 * No selection is stored here.
 */
import { cardFaceAssetKey } from '#cosmetics/cardAtlas.ts';
import { type HokmCard, type HokmSuit, sortHokmHand } from '#rules/hokm/cards.ts';
import { hokmSuitNames } from '#rules/hokm/hokm.ts';
import { cardKey } from '#rules/sharedRules.ts';
import { AssetCanvasImage } from '#ui/pictures/AssetCanvasImage.tsx';

/** Shown when the hakem's cards are missing. */
const hokmPlaceholderAces: readonly HokmCard[] = [
  { rank: 'A', suit: 'spades' },
  { rank: 'A', suit: 'hearts' },
  { rank: 'A', suit: 'diamonds' },
  { rank: 'A', suit: 'clubs' },
];

export const trumpChoiceText = (isHakem: boolean) =>
  isHakem ? 'شما حاکم هستید یکی را انتخاب کنید' : 'حاکم در حال انتخاب حکم است...';

interface TrumpChooserProps {
  isHakem: boolean;
  hand: readonly HokmCard[];
  onChoose: (suit: HokmSuit) => void;
}

/** The hakem selects one of his first cards, whose suit becomes the trump; the others see a message. */
export function HokmTrumpChooser({ isHakem, hand, onChoose }: TrumpChooserProps) {
  // Sorting comes before the cut, so a longer hand shows its first four cards in sorted order, not
  // the four that came first in the array. With an empty hand the aces offer each suit once, so a
  // choice is still possible.
  const cards = hand.length > 0 ? sortHokmHand(hand).slice(0, 4) : hokmPlaceholderAces;
  return (
    <div dir="rtl" className="hokm-chooser">
      <p role="status" className="board-banner hokm-banner">
        {trumpChoiceText(isHakem)}
      </p>
      {isHakem && (
        <div dir="ltr" className="hokm-choices">
          {cards.map((card) => (
            <button
              key={cardKey(card)}
              type="button"
              className="hokm-choice"
              title={hokmSuitNames[card.suit]}
              onClick={() => onChoose(card.suit)}
            >
              <AssetCanvasImage assetKey={cardFaceAssetKey(card)} alt={cardKey(card)} className="size-full" />
            </button>
          ))}
        </div>
      )}
    </div>
  );
}
