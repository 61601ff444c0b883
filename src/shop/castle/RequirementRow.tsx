import type { ReactNode } from 'react';
import type { LevelRequirement } from '#rules/records/progression.ts';
import { joinClasses } from '#ui/joinClasses.ts';

function RequirementTick({ checked }: { checked: boolean }) {
  return (
    <span
      className={joinClasses(
        'grid size-5 shrink-0 place-items-center rounded-md',
        checked ? 'bg-leaf shadow-[inset_0_-2px_0_rgb(0_0_0/18%)]' : 'border-2 border-ink/20 bg-white/70',
      )}
    >
      {checked && (
        <svg viewBox="0 0 20 20" className="size-4" aria-hidden="true">
          <path
            d="M4 10.5l4 4 8-9"
            fill="none"
            stroke="#fff"
            strokeWidth="3.4"
            strokeLinecap="round"
            strokeLinejoin="round"
          />
        </svg>
      )}
    </span>
  );
}

interface RequirementRowProps {
  icon: ReactNode;
  name: string;
  requirement: LevelRequirement;
}

export function RequirementRow({ icon, name, requirement }: RequirementRowProps) {
  const { userLevel, requiredLevel, hasEnoughLevel } = requirement;
  return (
    <li className="flex items-center gap-2.5 rounded-xl bg-white/70 py-1.5 ps-1.5 pe-3 shadow-[inset_0_-2px_0_rgb(160_110_40/14%)]">
      <span className="size-10 shrink-0 overflow-hidden rounded-lg">{icon}</span>
      <span className="min-w-0 flex-1 truncate font-extrabold">{name}</span>
      <span
        dir="ltr"
        className={joinClasses('font-extrabold', hasEnoughLevel ? 'text-[#2c8a1f]' : 'text-ink/70')}
      >
        {Math.min(userLevel, requiredLevel)}/{requiredLevel}
      </span>
      <RequirementTick checked={hasEnoughLevel} />
    </li>
  );
}
