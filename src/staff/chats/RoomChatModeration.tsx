import { ComingSoon } from '../panel/ComingSoon.tsx';

interface RoomChatModerationProps {
  token: string;
}

export function RoomChatModeration(_props: RoomChatModerationProps) {
  return <ComingSoon />;
}
