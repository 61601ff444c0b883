import { ComingSoon } from '../panel/ComingSoon.tsx';

interface SupportInboxProps {
  token: string;
  /** The panel to which a conversation leads back. */
  returnPath: string;
}

export function SupportInbox(_props: SupportInboxProps) {
  return <ComingSoon />;
}
