/*
 * Guides a new owner through the wait in his room. The phase is derived from the room and the
 * download on each render, then goes two ways: into the tutorial's store through an effect, and
 * into a dialog that explains what to wait for. The dialog can be dismissed, and local state
 * remembers this across phases.
 */
import { useEffect, useState } from 'react';
import { TutorialDialog } from '#board-kit/TutorialDialog.tsx';
import { appTutorialStore } from '#core/appTutorial/store.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import type { LobbyPage } from './lobbyPage.ts';
import { tutorialPhase } from './tutorialPhase.ts';

interface LobbyTutorialProps {
  page: LobbyPage;
  room: RoomRecord;
  areAssetsReady: boolean;
}

/** Sets the tutorial's step in a new player's first room. */
export function LobbyTutorial({ page, room, areAssetsReady }: LobbyTutorialProps) {
  const phase = tutorialPhase(room, page.userId, areAssetsReady);
  const [hint, setHint] = useState({ phase, isDismissed: false });
  // Adjusts the state during render, so that React renders again before a dialog with the old
  // phase's answer is painted. The comparison ends this, as the phases are equal the next time.
  if (hint.phase !== phase) {
    // A player's arrival reopens a dismissed dialog: from wait-players to wait-ready, isDismissed
    // becomes false. In the other direction it stays dismissed, and start dismisses it in any
    // case.
    const isNews = hint.phase === 'wait-players' && phase === 'wait-ready';
    setHint({ phase, isDismissed: phase === 'start' || (hint.isDismissed && !isNews) });
  }

  useEffect(() => {
    const { setLobbyPhase } = appTutorialStore.getState();
    setLobbyPhase(phase);
    // Only the owner has the start button that the tutorial points at.
    return () => setLobbyPhase('wait-players');
  }, [phase]);

  const isWaiting = phase === 'wait-players' || phase === 'wait-ready';
  const dismiss = () => setHint({ phase, isDismissed: true });
  return (
    <TutorialDialog open={isWaiting && !hint.isDismissed} onClose={dismiss} title="آموزش">
      <p className="mb-4 text-center leading-7 font-bold">
        {phase === 'wait-ready'
          ? 'خب پلیر وارد اتاقت شده. باید صبر کنی تا روی آماده هستم کلیک کنه'
          : 'منتظر بمانید تا بازیکنان وارد اتاق شوند'}
      </p>
      <Button3D text="باشه" color="green" width="100%" onClick={dismiss} />
    </TutorialDialog>
  );
}
