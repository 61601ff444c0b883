/*
 * Frames a staff view of one conversation: a header with a back button and one action, the
 * messages, and a confirmation dialog for that action. The header button merely opens the
 * question; confirming it runs the action supplied by the caller. Success closes the dialog, while
 * a failure is reported and leaves it open for another try.
 */
import { type ComponentProps, type ReactNode, useState } from 'react';
import { showFailure } from '#core/messages/showFailure.ts';
import { QuietButton } from '../lists/QuietButton.tsx';
import { ConfirmationDialog } from './ConfirmationDialog.tsx';
import { ModeratedMessages } from './ModeratedMessages.tsx';

/** What staff can do with all messages of a conversation, after a question. */
interface ConversationAct {
  label: string;
  className: string;
  disabled: boolean;
  title: string;
  question: string;
  /** Texts of the button that confirms. */
  confirm: string;
  running: string;
  color: 'red' | 'blue';
  failure: string;
  /**
   * Has to reject on failure: resolving counts as success and closes the dialog.
   */
  run: () => Promise<void>;
}

/**
 * Takes over the props of ModeratedMessages, which are passed through untouched, so a prop added
 * there becomes available here as well.
 */
interface ModeratedConversationProps<Message extends { id: string; createdAt: string }>
  extends ComponentProps<typeof ModeratedMessages<Message>> {
  title: ReactNode;
  details: ReactNode;
  onBack: () => void;
  act: ConversationAct;
}

export function ModeratedConversation<Message extends { id: string; createdAt: string }>({
  title,
  details,
  onBack,
  act,
  ...messages
}: ModeratedConversationProps<Message>) {
  const [isAsking, setAsking] = useState(false);
  const [isRunning, setRunning] = useState(false);

  // There is no guard against a second call here; the dialog's buttons are disabled while
  // isRunning is set. The caller's action may unmount this component before the last state
  // updates, which React then ignores.
  const run = async () => {
    setRunning(true);
    try {
      await act.run();
      setAsking(false);
    } catch (error) {
      showFailure(error, act.failure);
    }
    setRunning(false);
  };

  return (
    <>
      <header className="flex items-center gap-2">
        <QuietButton onClick={onBack}>بازگشت</QuietButton>
        <div className="min-w-0 flex-1">
          <h2 className="line-clamp-2 text-sm leading-5 font-bold">{title}</h2>
          <p className="truncate text-xs font-bold text-ink/70">{details}</p>
        </div>
        <QuietButton className={act.className} disabled={act.disabled} onClick={() => setAsking(true)}>
          {act.label}
        </QuietButton>
      </header>
      <ModeratedMessages {...messages} />
      <ConfirmationDialog
        open={isAsking}
        title={act.title}
        text={act.question}
        action={isRunning ? act.running : act.confirm}
        color={act.color}
        isBusy={isRunning}
        onConfirm={run}
        onClose={() => setAsking(false)}
      />
    </>
  );
}
