/*
 * Shows the home page: the castle, the controls around it and the dialogs they open. `dialog`
 * holds which dialog was opened by a click, while the congratulations follow the phase of the
 * castle's celebration. A successful upgrade starts that celebration; until it is idle again the
 * controls are disabled, and for most of it they are moved off the screen. Closing the
 * congratulations calls `endCastleCelebration`.
 */
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { chatMediaPlayerStore } from '#core/audio/chatMediaPlayer.ts';
import { sessionStore } from '#core/session/store.ts';
import { dialogOnDemand } from '#ui/onDemand.tsx';
import type { SpriteName } from '#ui/pictures/spriteAtlas.ts';
import { preloadCastleUpgradeSound } from './castle/castleSound.ts';
import { useCastleCelebration } from './castle/useCastleCelebration.ts';
import { CastleChip } from './home/CastleChip.tsx';
import { ChangelogDialog } from './home/ChangelogDialog.tsx';
import { HomeButton } from './home/HomeButton.tsx';
import { HomeCastle } from './home/HomeCastle.tsx';
import { StartPanel } from './home/StartPanel.tsx';
import './home/home.css';

/**
 * The `import()` stands in a function, so that the dialog's code is not requested when this module
 * loads. The same holds for the four dialogs below.
 */
const SettingsSheet = dialogOnDemand(() =>
  import('#ui/settings/SettingsSheet.tsx').then((module) => module.SettingsSheet),
);
const LeaderboardDialog = dialogOnDemand(() =>
  import('./home/LeaderboardDialog.tsx').then((module) => module.LeaderboardDialog),
);
const GameStatsDialog = dialogOnDemand(() =>
  import('./home/GameStatsDialog.tsx').then((module) => module.GameStatsDialog),
);
const CastleUpgradeDialog = dialogOnDemand(() =>
  import('./castle/CastleUpgradeDialog.tsx').then((module) => module.CastleUpgradeDialog),
);
const CastleCongratulations = dialogOnDemand(() =>
  import('./castle/CastleCongratulations.tsx').then((module) => module.CastleCongratulations),
);

/** Edge of the screen towards which a control moves out during the castle's celebration. */
type Direction = 'up' | 'down' | 'left' | 'right';

/**
 * `sprite` is also the React key, so no two rows may share one. `open` is undefined when the page
 * was given no handler for that button.
 */
type HomeButtonRow = [
  sprite: SpriteName,
  label: string,
  place: string,
  direction: Direction,
  open: (() => void) | undefined,
];

/**
 * One value for all four, so opening one of these dialogs replaces another. `null` means that none
 * is open.
 */
type HomeDialog = 'settings' | 'castle' | 'leaderboard' | 'stats';

/** On low screens the side buttons move up, so that the start panel covers none. */
const upperRow = 'top-[clamp(5rem,100%-15.75rem,42%)]';
/**
 * With a root font size of 16px and a page 600px high, the rows stand at 42% and 58%, which is
 * 252px and 348px. At 400px the middle terms are smaller and win: 148px and 204px. The first terms
 * keep the rows from rising above 80px and 144px.
 */
const lowerRow = 'top-[clamp(9rem,100%-12.25rem,58%)]';

interface HomePageProps {
  onNotificationsClick?: () => void;
  onRecentResultsClick?: () => void;
}

export function HomePage({ onNotificationsClick, onRecentResultsClick }: HomePageProps) {
  // Level 1 stands in while no user is loaded.
  const castleLevel = useStore(sessionStore, ({ user }) => user?.castleLevel ?? 1);
  const [dialog, setDialog] = useState<HomeDialog | null>(null);
  const hasMedia = useStore(chatMediaPlayerStore, ({ url }) => url !== null);
  const isImpersonating = useStore(sessionStore, (session) => session.isImpersonating);
  /** A bar below the header moves the controls down to the logo's place. */
  const hasBar = hasMedia || isImpersonating;
  const { celebration, startCastleCelebration, endCastleCelebration } = useCastleCelebration();
  const closeDialog = () => setDialog(null);
  useEffect(preloadCastleUpgradeSound, []);

  const { phase, fromLevel, toLevel, rewardItems } = celebration;
  const isCelebrating = phase !== 'idle';
  // In the `restore` phase the controls come back to their places but stay disabled, because
  // `isCelebrating` still holds.
  const isCleared = isCelebrating && phase !== 'restore';
  // The session may already have the new level while the celebration runs. The old one stays on
  // show until the phase is idle, so that the number does not change too early.
  const shownLevel = isCelebrating ? fromLevel : castleLevel;
  const away = (direction: Direction) => (isCleared ? `is-away-${direction}` : '');
  // The settings button leaves upwards and the others towards the side they stand on, so
  // `direction` has to fit the place in the same row.
  const buttons: HomeButtonRow[] = [
    ['settings', 'تنظیمات', 'top-4 right-4', 'up', () => setDialog('settings')],
    ['history', 'نتایج اخیر بازی‌ها', `${upperRow} left-4`, 'left', onRecentResultsClick],
    ['stats', 'آمار بازی‌ها', `${lowerRow} left-4`, 'left', () => setDialog('stats')],
    ['notifications', 'اعلان‌ها', `${upperRow} right-4`, 'right', onNotificationsClick],
    ['leaderboard', 'جدول امتیازات', `${lowerRow} right-4`, 'right', () => setDialog('leaderboard')],
  ];

  return (
    <div className="relative mx-auto h-full max-w-3xl overflow-clip">
      <HomeCastle
        celebration={celebration}
        hideLogo={isCleared || hasBar}
        onClick={() => setDialog('castle')}
      />
      <CastleChip
        castleLevel={castleLevel}
        shownLevel={shownLevel}
        disabled={isCelebrating}
        className={away('up')}
        onClick={() => setDialog('castle')}
      />
      {buttons.map(([sprite, label, place, direction, open]) => (
        <HomeButton
          key={sprite}
          sprite={sprite}
          label={label}
          className={`${place} ${away(direction)}`}
          disabled={isCelebrating}
          onClick={open}
        />
      ))}
      <StartPanel disabled={isCelebrating} className={away('down')} />

      <SettingsSheet open={dialog === 'settings'} onClose={closeDialog} />
      <LeaderboardDialog open={dialog === 'leaderboard'} onClose={closeDialog} />
      <GameStatsDialog open={dialog === 'stats'} onClose={closeDialog} />
      <CastleUpgradeDialog
        open={dialog === 'castle'}
        onClose={closeDialog}
        currentLevel={shownLevel}
        onUpgradeSuccess={startCastleCelebration}
      />
      <CastleCongratulations
        open={phase === 'congrats'}
        onClose={endCastleCelebration}
        level={toLevel}
        rewardItems={rewardItems}
      />
      <ChangelogDialog />
    </div>
  );
}
