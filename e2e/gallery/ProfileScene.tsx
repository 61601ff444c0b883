/*
 * Opens the profile sheet on the friend, and two buttons switch it between friend and viewer.
 */
import { useState } from 'react';
import { PlayerProfileSheet } from '#people/profile/PlayerProfileSheet.tsx';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { friend, viewer } from './people.ts';

export function ProfileScene() {
  // Selection and open flag in one: null closes the sheet, which then still gets the friend's id.
  const [userId, setUserId] = useState<string | null>(friend.id);
  return (
    <main className="flex min-h-dvh gap-3 bg-[#8fcf7e] p-4">
      <Button3D text="دوست" onClick={() => setUserId(friend.id)} />
      <Button3D text="خودم" onClick={() => setUserId(viewer.id)} />
      <PlayerProfileSheet
        isOpen={userId !== null}
        userId={userId ?? friend.id}
        onClose={() => setUserId(null)}
      />
    </main>
  );
}
