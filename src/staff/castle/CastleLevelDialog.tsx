import { useState } from 'react';
import { showToast } from '#core/messages/toastStore.ts';
import { patchAdminCastleUpgrade, postAdminCastleUpgrades } from '#core/rest/staff/adminContent.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { CastleUpgrade } from '#rules/records/staffContent.ts';
import { RecordDialog, type Save } from '../lists/RecordDialog.tsx';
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
  const saveCastleLevel = (draft: CastleLevelDraft, save: Save) =>
    save(async () => {
      const body = castleDraftToBody(draft);
      const token = readSessionToken();
      const saved = draft.upgradeId
        ? await patchAdminCastleUpgrade(token, draft.upgradeId, body)
        : await postAdminCastleUpgrades(token, { ...body, level: draft.level });
      onSaved(saved);
      showToast(`سطح ${saved.level} به‌روزرسانی شد`, 'success');
      onClose();
    });

  return (
    <RecordDialog item={level} title={(shown) => `ویرایش سطح ${shown}`} onClose={onClose}>
      {(shown, { isSaving, save }) => (
        <CastleLevelForm
          content={content}
          level={shown}
          isSaving={isSaving}
          onSave={(draft) => saveCastleLevel(draft, save)}
          onCancel={onClose}
        />
      )}
    </RecordDialog>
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
