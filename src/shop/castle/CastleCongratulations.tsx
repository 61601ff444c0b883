import { itemImages } from '#cosmetics/itemImages.ts';
import { gameLabel } from '#rules/gameLabels.ts';
import type { ItemEffect } from '#rules/records/shop.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';

interface CastleCongratulationsProps {
  open: boolean;
  onClose: () => void;
  level: number;
  rewardItems: ItemEffect[];
}

const slotLabels: Partial<Record<string, string>> = {
  disc: 'مهره',
  pitch: 'زمین',
  cards: 'دسته کارت',
  skin: 'ظاهر',
};

export function CastleCongratulations({ open, onClose, level, rewardItems }: CastleCongratulationsProps) {
  return (
    <AppDialog open={open} onClose={onClose} isUnasked avatarType={5} title="تبریک!" layer="upperDialog">
      <h3 className="text-center font-display text-2xl">قلعه شما به سطح {level} ارتقا یافت</h3>
      <p className="mt-1 text-center font-bold text-ink/70">ظاهر جدید قلعه‌تان آماده است.</p>
      {rewardItems.length > 0 && (
        <>
          <h4 className="mt-4 mb-2 font-display text-xl">جوایز این سطح</h4>
          <ul className="grid grid-cols-2 gap-2">
            {rewardItems.map((item) => (
              <RewardCard key={item.id} item={item} />
            ))}
          </ul>
        </>
      )}
      <Button3D text="عالی" color="blue" width="100%" className="mt-4" onClick={onClose} />
    </AppDialog>
  );
}

function RewardCard({ item }: { item: ItemEffect }) {
  const picture = itemImages[item.id];
  return (
    <li className="flex min-w-0 items-center gap-2 rounded-xl bg-white/70 p-1.5">
      {picture ? (
        <AssetImage src={picture} draggable={false} className="size-14 shrink-0 rounded-lg object-contain" />
      ) : (
        <span className="grid size-14 shrink-0 place-items-center rounded-lg bg-ink/10 text-sm font-bold">
          آیتم
        </span>
      )}
      <span className="min-w-0">
        <span className="line-clamp-2 text-sm leading-5 font-extrabold">{item.name}</span>
        <span className="block text-[11px] leading-4 font-bold text-ink/70">
          {gameLabel(item.gameSlug)} · {slotLabels[item.slot] ?? item.slot}
        </span>
      </span>
    </li>
  );
}
