/*
 * Shows avatars with their frames, level badges and a castle that reacts to clicks. Clicks on the
 * castle and the collecting of XP change local state only, so the scene works without an account
 * or a server.
 */
import { useState } from 'react';
import { CastleView } from '#cosmetics/CastleView.tsx';
import { UserAvatar, type UserAvatarProps } from '#people/avatar/UserAvatar.tsx';
import { LevelBadge } from '#people/LevelBadge.tsx';
import { frameWearers, friend } from './people.ts';

/**
 * `NonNullable` removes the `undefined` of the optional prop. Each frame wearer gets a row with
 * these sizes.
 */
const sizes: NonNullable<UserAvatarProps['size']>[] = ['sm', 'md', 'lg', 'xl'];

export function CastleScene() {
  // Counts the castle's clicks for the `upgrades` paragraph; the castle itself stays at level 4.
  const [upgrades, setUpgrades] = useState(0);
  // Goes one way: collecting changes the XP timer from 0 to 40 seconds and makes XP uncollectable
  // until the scene mounts again.
  const [collected, setCollected] = useState(false);
  return (
    <main className="min-h-dvh space-y-4 bg-[#3c8a4c] p-4">
      {frameWearers.map(({ id }) => (
        <div key={id} className="flex items-center justify-between">
          {sizes.map((size) => (
            <UserAvatar key={size} size={size} userId={id} />
          ))}
        </div>
      ))}
      <div className="flex items-center gap-4">
        <UserAvatar userId={friend.id} isLoading />
        <UserAvatar userId={friend.id} />
        <LevelBadge score={5000} />
        <LevelBadge score={90000} size="lg" />
      </div>
      <CastleView
        className="mx-auto w-72"
        level={4}
        onClick={() => setUpgrades(upgrades + 1)}
        xpMinerLevel={1}
        gemMinerLevel={1}
        xpSecondsLeft={collected ? 40 : 0}
        gemSecondsLeft={12}
        canCollectXp={!collected}
        onCollectXp={() => setCollected(true)}
      />
      <p data-testid="upgrades">{upgrades}</p>
    </main>
  );
}
