import { useNavigate } from 'react-router';
import type { RoomRecord } from '#rules/records/room.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';

/** Shown in place of the board before and after a match. It waits a moment, as the next page often follows at once. */
export function WaitingCard({ roomId, room }: { roomId: string; room: RoomRecord | null }) {
  const navigate = useNavigate();
  const isOver = room?.status === 'waiting';
  return (
    <div className="pointer-events-auto m-auto animate-[fade-in_200ms_600ms_both] rounded-3xl bg-night/75 px-8 py-6 text-center font-bold text-white">
      <p dir="auto">{isOver ? 'Game finished.' : 'Waiting for game state...'}</p>
      {isOver && (
        <Button3D
          text="Back to lobby"
          color="green"
          className="mt-4"
          onClick={() => navigate(`/rooms/${roomId}`, { replace: true })}
        />
      )}
    </div>
  );
}
