import { QuietButton } from './QuietButton.tsx';

interface IconActionProps {
  title: string;
  /** Path in a 24 by 24 box. */
  icon: string;
  isRunning: boolean;
  disabled: boolean;
  className: string;
  onClick: () => void;
}

/** A small button with an icon, which turns into a spinner while the action runs. */
export function IconAction({ icon, isRunning, className, ...button }: IconActionProps) {
  return (
    <QuietButton {...button} className={`grid size-10 place-items-center px-0 ${className}`}>
      {isRunning ? (
        <span className="size-5 animate-spin rounded-full border-2 border-current/30 border-t-current" />
      ) : (
        <svg viewBox="0 0 24 24" className="size-5" fill="none" stroke="currentColor" aria-hidden="true">
          <path d={icon} strokeWidth="2.2" strokeLinecap="round" strokeLinejoin="round" />
        </svg>
      )}
    </QuietButton>
  );
}
