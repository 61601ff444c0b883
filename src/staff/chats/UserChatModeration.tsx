import { ComingSoon } from '../panel/ComingSoon.tsx';

interface UserChatModerationProps {
  token: string;
}

export function UserChatModeration(_props: UserChatModerationProps) {
  return <ComingSoon />;
}
