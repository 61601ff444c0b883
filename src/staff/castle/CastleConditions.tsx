import { useState } from 'react';
import { showToast } from '#core/messages/toastStore.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { SelectField } from '#ui/fields/SelectField.tsx';
import { NumberField } from '../lists/NumberField.tsx';
import { addCastleCondition, type CastleCondition, type NewCondition } from './castleDraft.ts';
import { DraftRow, DraftSection, type DraftSectionProps } from './DraftSection.tsx';

const kindOptions = [
  { value: 'game', label: 'سطح بازی' },
  { value: 'player', label: 'سطح بازیکن' },
];

export function CastleConditions({ content, draft, isSaving, onChange }: DraftSectionProps) {
  const { games, upgrades } = content;
  const requirements = upgrades.flatMap(({ gameRequirements }) => gameRequirements);
  const [added, setAdded] = useState<NewCondition>({
    kind: 'game',
    gameId: games[0]?.id ?? requirements[0]?.gameId ?? '',
    level: '1',
  });
  const change = (part: Partial<NewCondition>) => setAdded((held) => ({ ...held, ...part }));

  const titleOf = (condition: CastleCondition) => {
    if (condition.kind === 'player') return 'سطح بازیکن';
    const { gameId } = condition;
    return (
      games.find(({ id }) => id === gameId)?.name ??
      requirements.find((requirement) => requirement.gameId === gameId)?.gameName ??
      'بازی ناشناخته'
    );
  };
  const add = () => {
    const next = addCastleCondition(draft, added);
    if (typeof next === 'string') showToast(next);
    else onChange(next);
  };

  return (
    <>
      <DraftSection title="افزودن شرط">
        <div className="grid grid-cols-2 gap-2">
          <SelectField
            size="sm"
            label="نوع"
            options={kindOptions}
            value={added.kind}
            onChange={(event) => change({ kind: event.target.value === 'player' ? 'player' : 'game' })}
          />
          <NumberField min={1} label="سطح" value={added.level} onChange={(text) => change({ level: text })} />
        </div>
        {added.kind === 'game' ? (
          <SelectField
            size="sm"
            label="بازی"
            placeholder="انتخاب بازی"
            options={games.map(({ id, name }) => ({ value: id, label: name }))}
            value={added.gameId}
            onChange={(event) => change({ gameId: event.target.value })}
          />
        ) : (
          <p className="text-sm font-bold text-ink/70">سطح کلی حساب کاربری</p>
        )}
        <Button3D text="افزودن" color="blue" height="36px" disabled={isSaving} onClick={add} />
      </DraftSection>
      <DraftSection title="لیست شرط‌ها">
        {draft.items.length === 0 ? (
          <p className="text-sm text-ink/70">هنوز شرطی اضافه نشده است</p>
        ) : (
          <ul className="flex flex-col gap-1.5">
            {draft.items.map((item) => (
              <DraftRow
                key={item.key}
                title={titleOf(item)}
                line={`نیاز به سطح ${item.requiredLevel}`}
                disabled={isSaving}
                onDelete={() => onChange({ ...draft, items: draft.items.filter((held) => held !== item) })}
              />
            ))}
          </ul>
        )}
      </DraftSection>
    </>
  );
}
