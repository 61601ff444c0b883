import type { ReactNode } from 'react';
import { joinClasses } from '#ui/joinClasses.ts';
import { QuietButton } from '../lists/QuietButton.tsx';

interface ConversationLayerProps {
  /** The open conversation; it covers the list, which keeps its place. */
  conversation: ReactNode;
  children: ReactNode;
}

export function ConversationLayer({ conversation, children }: ConversationLayerProps) {
  return (
    <div className="relative flex min-h-0 flex-1 flex-col">
      <div
        className={joinClasses('flex min-h-0 flex-1 flex-col gap-2', Boolean(conversation) && 'invisible')}
      >
        {children}
      </div>
      {conversation && <div className="absolute inset-0 flex flex-col gap-2">{conversation}</div>}
    </div>
  );
}

interface ConversationHeadProps {
  title: ReactNode;
  details: ReactNode;
  onBack: () => void;
  /** A button. */
  action: ReactNode;
}

export function ConversationHead({ title, details, onBack, action }: ConversationHeadProps) {
  return (
    <header className="flex items-center gap-2">
      <QuietButton onClick={onBack}>بازگشت</QuietButton>
      <div className="min-w-0 flex-1">
        <h2 className="line-clamp-2 text-sm leading-5 font-bold">{title}</h2>
        <p className="truncate text-xs font-bold text-ink/60">{details}</p>
      </div>
      {action}
    </header>
  );
}
