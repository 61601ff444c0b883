import { useState } from 'react';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { patchAdminCastleUpgrade, postAdminCastleUpgrades } from '#core/rest/staff/adminContent.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { CastleUpgrade } from '#rules/records/staffContent.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { SaveButtons } from '../lists/SaveButtons.tsx';
import { CastleConditions } from './CastleConditions.tsx';
import { CastleRewards } from './CastleRewards.tsx';
import {
  type CastleLevelDraft,
  castleDraftFromUpgrade,
  castleDraftToBody,
  emptyCastleDraft,
} from './castleDraft.ts';
import type { CastleContent } from './useCastleLevels.ts';

interface CastleLevelDialogProps {
  content: CastleContent;
  /** Null while the dialog is closed. */
  level: number | null;
  onSaved: (upgrade: CastleUpgrade) => void;
  onClose: () => void;
}

export function CastleLevelDialog({ content, level, onSaved, onClose }: CastleLevelDialogProps) {
  const [isSaving, setSaving] = useState(false);
  // The closing dialog still shows its level.
  const [shown, setShown] = useState(level ?? 1);
  if (level !== null && level !== shown) setShown(level);

  const saveCastleLevel = async (draft: CastleLevelDraft) => {
    const body = castleDraftToBody(draft);
    setSaving(true);
    try {
      const saved = draft.upgradeId
        ? await patchAdminCastleUpgrade(readSessionToken(), draft.upgradeId, body)
        : await postAdminCastleUpgrades(readSessionToken(), { ...body, level: draft.level });
      onSaved(saved);
      showToast(`سطح ${saved.level} به‌روزرسانی شد`, 'success');
      onClose();
    } catch (failure) {
      showFailure(failure, 'ذخیره ناموفق بود');
    }
    setSaving(false);
  };

  return (
    <AppDialog
      open={level !== null}
      onClose={onClose}
      dismissible={!isSaving}
      avatarType={5}
      title={`ویرایش سطح ${shown}`}
    >
      <CastleLevelForm
        content={content}
        level={shown}
        isSaving={isSaving}
        onSave={saveCastleLevel}
        onCancel={onClose}
      />
    </AppDialog>
  );
}

interface CastleLevelFormProps {
  content: CastleContent;
  level: number;
  isSaving: boolean;
  onSave: (draft: CastleLevelDraft) => void;
  onCancel: () => void;
}

/** Mounted at each opening, with a new draft. */
function CastleLevelForm({ content, level, isSaving, onSave, onCancel }: CastleLevelFormProps) {
  const [draft, setDraft] = useState(() => {
    const upgrade = content.upgrades.find((held) => held.level === level);
    return upgrade ? castleDraftFromUpgrade(upgrade) : emptyCastleDraft(level);
  });
  const sections = { content, draft, isSaving, onChange: setDraft };
  return (
    <div className="flex flex-col gap-3">
      <p className="text-center text-sm font-bold text-ink/70">
        {level === 1 ? 'شرط‌ها و جوایز سطح پایه (معمولاً خالی)' : `شرط‌ها و جوایز رسیدن به سطح ${level}`}
      </p>
      <CastleConditions {...sections} />
      <CastleRewards {...sections} />
      <SaveButtons isSaving={isSaving} onSave={() => onSave(draft)} onCancel={onCancel} />
    </div>
  );
}
