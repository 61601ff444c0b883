import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { sessionStore } from '#core/session/store.ts';
import { dialogOnDemand } from '#ui/onDemand.tsx';
import { preloadCastleUpgradeSound } from './castle/castleSound.ts';
import { useCastleCelebration } from './castle/useCastleCelebration.ts';
import { CastleChip } from './home/CastleChip.tsx';
import { ChangelogDialog } from './home/ChangelogDialog.tsx';
import { HomeButton } from './home/HomeButton.tsx';
import { HomeCastle } from './home/HomeCastle.tsx';
import { StartPanel } from './home/StartPanel.tsx';
import './home/home.css';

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

type HomeDialog = 'settings' | 'castle' | 'leaderboard' | 'stats';

interface HomePageProps {
  onNotificationsClick?: () => void;
  onRecentResultsClick?: () => void;
}

export function HomePage({ onNotificationsClick, onRecentResultsClick }: HomePageProps) {
  const castleLevel = useStore(sessionStore, ({ user }) => user?.castleLevel ?? 1);
  const [dialog, setDialog] = useState<HomeDialog | null>(null);
  const { celebration, startCastleCelebration, endCastleCelebration } = useCastleCelebration();
  const closeDialog = () => setDialog(null);
  useEffect(preloadCastleUpgradeSound, []);

  const { phase, fromLevel, toLevel, rewardItems } = celebration;
  const isCelebrating = phase !== 'idle';
  const isCleared = isCelebrating && phase !== 'restore';
  const shownLevel = isCelebrating ? fromLevel : castleLevel;
  const away = (direction: 'up' | 'down' | 'left' | 'right') => (isCleared ? `is-away-${direction}` : '');

  return (
    <div className="relative mx-auto h-full max-w-3xl overflow-hidden">
      <HomeCastle celebration={celebration} hideLogo={isCleared} onClick={() => setDialog('castle')} />
      <CastleChip
        castleLevel={castleLevel}
        shownLevel={shownLevel}
        disabled={isCelebrating}
        className={away('up')}
        onClick={() => setDialog('castle')}
      />
      <HomeButton
        sprite="settings"
        label="تنظیمات"
        className={`top-4 right-4 ${away('up')}`}
        disabled={isCelebrating}
        onClick={() => setDialog('settings')}
      />
      <HomeButton
        sprite="history"
        label="نتایج اخیر بازی‌ها"
        className={`top-[42%] left-4 ${away('left')}`}
        disabled={isCelebrating}
        onClick={onRecentResultsClick}
      />
      <HomeButton
        sprite="stats"
        label="آمار بازی‌ها"
        className={`top-[58%] left-4 ${away('left')}`}
        disabled={isCelebrating}
        onClick={() => setDialog('stats')}
      />
      <HomeButton
        sprite="notifications"
        label="اعلان‌ها"
        className={`top-[42%] right-4 ${away('right')}`}
        disabled={isCelebrating}
        onClick={onNotificationsClick}
      />
      <HomeButton
        sprite="leaderboard"
        label="جدول امتیازات"
        className={`top-[58%] right-4 ${away('right')}`}
        disabled={isCelebrating}
        onClick={() => setDialog('leaderboard')}
      />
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
