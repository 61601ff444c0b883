/*
 * Shows one game as a list row with its cover, status chips and a name that can be edited in
 * place. The row keeps no state: typed text, the saving mark and the rename request live in the
 * tab object that all rows share. Enter and the check button both end in renameGame, while the
 * menu button hands over to the settings dialog through onOpenSettings.
 */
import { gameCoverUrl } from '#cosmetics/gameCovers.ts';
import type { AdminGameRecord } from '#rules/records/staffContent.ts';
import { TextField } from '#ui/fields/TextField.tsx';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { IconAction } from '../lists/IconAction.tsx';
import { MoreMenuButton } from '../lists/MoreMenuButton.tsx';
import { StaffChip } from '../lists/StaffChip.tsx';
import { gameStatusLabels } from './gameSettingsDraft.ts';
import type { GamesAdminTabState } from './useGamesAdminTab.ts';

/**
 * The keys must match the game statuses, since the status is used as the index; "as const" keeps
 * the tones as literal types.
 */
const gameStatusTones = { active: 'green', inactive: 'grey', coming_soon: 'amber' } as const;

interface GameRowProps {
  game: AdminGameRecord;
  tab: GamesAdminTabState;
  onOpenSettings: () => void;
}

export function GameRow({ game, tab, onOpenSettings }: GameRowProps) {
  // The tab holds a single saving id, so a save locks the controls of its own row and leaves the
  // others usable.
  const isSaving = tab.savingId === game.id;
  const name = tab.typedName(game);
  // Spaces around the name do not count: " Chess " typed over "Chess" leaves the save button
  // disabled. The button also needs this flag to show progress, so a save from the settings dialog
  // does not animate it when no new name is typed.
  const isRenamed = name.trim() !== game.name;
  return (
    <li className="flex items-center gap-2 rounded-xl bg-white p-2">
      <AssetImage
        src={gameCoverUrl(game.slug)}
        draggable={false}
        className="size-16 shrink-0 rounded-xl bg-ink/5 object-cover"
      />
      <div className="flex min-w-0 flex-1 flex-col gap-1.5">
        <div className="flex gap-1">
          <StaffChip text={gameStatusLabels[game.status]} tone={gameStatusTones[game.status]} />
          {game.vip && <StaffChip text="VIP" tone="blue" />}
          {game.superVip && <StaffChip text="Super VIP" tone="violet" />}
        </div>
        <div className="flex items-center gap-1.5">
          <TextField
            size="sm"
            dir="auto"
            className="min-w-0 flex-1"
            aria-label={`نام ${game.name}`}
            disabled={isSaving}
            value={name}
            onChange={(event) => tab.typeName(game.id, event.target.value)}
            onKeyDown={(event) => {
              if (event.key !== 'Enter') return;
              event.preventDefault();
              tab.renameGame(game);
            }}
          />
          <IconAction
            title="ذخیره نام"
            icon="M5 12.5l4.5 4.5L19 7.5"
            isRunning={isSaving && isRenamed}
            disabled={!isRenamed || isSaving}
            className="text-[#23701a]"
            onClick={() => tab.renameGame(game)}
          />
        </div>
      </div>
      <MoreMenuButton label={`تنظیمات ${game.name}`} disabled={isSaving} onClick={onOpenSettings} />
    </li>
  );
}
