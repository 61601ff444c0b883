import { useEffect } from 'react';
import { showToast } from '#core/messages/toastStore.ts';
import type { ItemEffect } from '#rules/records/shop.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { DialogFoot } from '#ui/dialogs/DialogFoot.tsx';
import { CastleRequirementList } from './CastleRequirementList.tsx';
import { useCastleRequirements } from './useCastleRequirements.ts';
import { useCastleUpgrade } from './useCastleUpgrade.ts';

interface CastleUpgradeDialogProps {
  open: boolean;
  onClose: () => void;
  currentLevel: number;
  onUpgradeSuccess: (newLevel: number, rewardItems: ItemEffect[]) => void;
}

export function CastleUpgradeDialog({
  open,
  onClose,
  currentLevel,
  onUpgradeSuccess,
}: CastleUpgradeDialogProps) {
  const { data: requirements, isError, isFetching } = useCastleRequirements(currentLevel, open);
  const upgrade = useCastleUpgrade(currentLevel, (newLevel, rewardItems) => {
    onClose();
    onUpgradeSuccess(newLevel, rewardItems);
  });
  const hasNothing = isError && !requirements && !isFetching;
  useEffect(() => {
    if (open && hasNothing) showToast('خطا در دریافت اطلاعات ارتقا');
  }, [open, hasNothing]);

  if (requirements?.isMaxLevel) {
    return (
      <AppDialog open={open} onClose={onClose} avatarType={5} title="قلعه">
        <div className="py-3 text-center">
          <h3 className="font-display text-2xl text-[#2c8a1f]">تکمیل شده</h3>
          <p className="mt-1 mb-5 font-bold">شما در آخرین سطح قلعه هستید (سطح {currentLevel}).</p>
          <Button3D text="بستن" width="100%" onClick={onClose} />
        </div>
      </AppDialog>
    );
  }
  const needed = requirements && [...requirements.items, requirements.playerLevel];
  const isAllowed = needed?.every((requirement) => requirement?.hasEnoughLevel ?? true) ?? false;

  return (
    <AppDialog open={open} onClose={onClose} avatarType={5} title="ارتقای قلعه">
      {requirements && <CastleRequirementList currentLevel={currentLevel} requirements={requirements} />}
      {hasNothing && <p className="py-8 text-center font-bold text-ember">خطا در نمایش اطلاعات</p>}
      {!requirements && !hasNothing && (
        <p className="py-8 text-center font-bold text-ink/70">در حال بارگذاری...</p>
      )}
      <DialogFoot>
        <Button3D
          text={upgrade.isPending ? '...' : 'ارتقا'}
          color="blue"
          width={200}
          height="48px"
          disabled={!isAllowed || upgrade.isPending}
          onClick={() => upgrade.mutate()}
        />
      </DialogFoot>
    </AppDialog>
  );
}
