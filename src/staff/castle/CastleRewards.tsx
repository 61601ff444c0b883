import { useState } from 'react';
import { showToast } from '#core/messages/toastStore.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { SelectField } from '#ui/fields/SelectField.tsx';
import { ItemThumbnail } from '../items/ItemThumbnail.tsx';
import { describeRewardItem, describeShopItemLine } from '../items/itemLabels.ts';
import { addCastleReward, type CastleLevelDraft, listFreeRewards } from './castleDraft.ts';
import { DraftRow, DraftSection, type DraftSectionProps } from './DraftSection.tsx';

export function CastleRewards({ content, draft, isSaving, onChange }: DraftSectionProps) {
  const { items, upgrades } = content;
  const free = listFreeRewards(draft, items);
  const [chosenId, setChosenId] = useState(free[0]?.id ?? '');

  const placeholder = () => {
    if (free.length > 0) return 'انتخاب آیتم';
    return items.some(({ isActive }) => !isActive)
      ? 'همه آیتم‌های غیرفعال اضافه شده‌اند'
      : 'آیتم غیرفعالی در شاپ نیست';
  };
  const changeRewards = (next: CastleLevelDraft) => {
    onChange(next);
    setChosenId(listFreeRewards(next, items)[0]?.id ?? '');
  };
  const add = () => {
    const next = addCastleReward(draft, chosenId, items);
    if (typeof next === 'string') showToast(next);
    else changeRewards(next);
  };
  const nameOf = (itemId: string) =>
    upgrades.flatMap(({ rewardItems = [] }) => rewardItems).find(({ id }) => id === itemId)?.name ?? itemId;

  return (
    <>
      <DraftSection title="افزودن جایزه آیتم">
        <p className="text-xs leading-5 text-ink/70">فقط آیتم‌هایی که در شاپ غیرفعال هستند قابل انتخاب‌اند.</p>
        <SelectField
          size="sm"
          label="آیتم بازی"
          placeholder={placeholder()}
          disabled={free.length === 0}
          options={free.map((item) => ({ value: item.id, label: describeRewardItem(item) }))}
          value={chosenId}
          onChange={(event) => setChosenId(event.target.value)}
        />
        <Button3D
          text="افزودن"
          color="blue"
          height="36px"
          disabled={isSaving || free.length === 0}
          onClick={add}
        />
      </DraftSection>
      <DraftSection title="جوایز آیتم">
        {draft.rewards.length === 0 ? (
          <p className="text-sm text-ink/70">هنوز جایزه‌ای اضافه نشده است</p>
        ) : (
          <ul className="flex flex-col gap-1.5">
            {draft.rewards.map((reward) => {
              const item = items.find(({ id }) => id === reward.itemId);
              return (
                <DraftRow
                  key={reward.key}
                  picture={
                    <ItemThumbnail
                      item={item ?? { id: reward.itemId, gameSlug: '', slot: '' }}
                      className="size-11"
                    />
                  }
                  title={item?.name ?? nameOf(reward.itemId)}
                  line={item ? describeShopItemLine(item) : 'آیتم ناشناخته'}
                  disabled={isSaving}
                  onDelete={() =>
                    changeRewards({
                      ...draft,
                      rewards: draft.rewards.filter((held) => held !== reward),
                    })
                  }
                />
              );
            })}
          </ul>
        )}
      </DraftSection>
    </>
  );
}
