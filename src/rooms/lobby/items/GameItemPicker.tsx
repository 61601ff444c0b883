/*
 * Shows one choice of game item as a grid of pictures: the default look first, then the items the
 * user owns. It keeps no state of its own. A tap reports the id through onSelect, and the mark
 * moves when the parent passes new props.
 */
import type { ItemChoice } from '#board-kit/gameLobby.ts';
import { itemImages } from '#cosmetics/itemImages.ts';
import type { ItemInventory } from '#rules/records/shop.ts';
import { playClickSound } from '#ui/buttons/clickSound.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import './items.css';

interface GameItemPickerProps {
  choice: ItemChoice;
  ownedItems: ItemInventory['items'];
  /** Null selects the game's default look. */
  selectedItemId: string | null;
  /**
   * Disables all cells while true, so a second choice cannot be made during the first.
   */
  isPending: boolean;
  onSelect: (itemId: string | null) => void;
}

export function GameItemPicker({
  choice,
  ownedItems,
  selectedItemId,
  isPending,
  onSelect,
}: GameItemPickerProps) {
  const { defaultImage, defaultName, title } = choice;
  // The default look becomes a cell with a null id, so one loop draws everything. Its mark comes
  // from selectedItemId, while owned items carry their own selected flag; the two props must
  // agree, or two cells or none would be marked. An item without a picture of its own borrows the
  // default one.
  const cells = [
    { id: null, name: defaultName, image: defaultImage, isSelected: selectedItemId === null },
    ...ownedItems.map(({ id, name, selected }) => ({
      id,
      name,
      image: itemImages[id] ?? defaultImage,
      isSelected: selected,
    })),
  ];
  return (
    <section>
      <h3 className="mb-2 font-display text-xl">{title}</h3>
      <ul className="grid grid-cols-3 gap-2.5">
        {cells.map(({ id, name, image, isSelected }) => (
          <li key={id ?? 'default'} className="min-w-0">
            <button
              type="button"
              aria-pressed={isSelected}
              disabled={isPending || isSelected}
              className={joinClasses(
                'press flex w-full flex-col items-center gap-1 rounded-2xl bg-white/70 p-2',
                isSelected && 'ring-4 ring-[#2b86e8]',
              )}
              onClick={() => {
                playClickSound();
                // Passes null for the default cell. The selected cell is disabled, so a tap always
                // asks for a change.
                onSelect(id);
              }}
            >
              <AssetImage
                src={image}
                draggable={false}
                className="item-picture aspect-square w-full object-contain"
              />
              <span className="line-clamp-2 text-xs leading-5 font-bold">{name}</span>
            </button>
          </li>
        ))}
      </ul>
    </section>
  );
}
