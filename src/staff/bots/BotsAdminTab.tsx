import { ComingSoon } from '../panel/ComingSoon.tsx';

interface BotsAdminTabProps {
  token: string;
}

export function BotsAdminTab(_props: BotsAdminTabProps) {
  return <ComingSoon />;
}
