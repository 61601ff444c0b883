/*
 * Shows an open conversation on top of the list it was opened from.
 */
import type { ReactNode } from 'react';
import { joinClasses } from '#ui/joinClasses.ts';

interface ConversationLayerProps {
  /** The open conversation; it covers the list, which keeps its place. */
  conversation: ReactNode;
  children: ReactNode;
}

/**
 * The list is made invisible rather than removed, so it keeps its size, state and scroll position,
 * yet cannot be clicked or focused underneath.
 */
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
