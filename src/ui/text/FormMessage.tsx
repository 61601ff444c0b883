/*
 * Renders the result of a form as an alert or a status, so that screen readers announce errors
 * with more urgency, and brings it into view.
 */
import { joinClasses } from '../joinClasses.ts';

interface FormMessageProps {
  kind: 'error' | 'success';
  /** Nothing is shown without one. */
  text: string | null | undefined;
  className?: string;
}

/**
 * Defined outside the component so that the ref stays the same between renders. The `key` remounts
 * the paragraph for a new text, which scrolls again; on removal React passes null.
 */
const scrollIntoView = (message: HTMLElement | null) => message?.scrollIntoView({ block: 'nearest' });

/** Says below a form how the last attempt ended. */
export function FormMessage({ kind, text, className }: FormMessageProps) {
  if (!text) return null;
  const isError = kind === 'error';
  return (
    <p
      key={text}
      ref={scrollIntoView}
      role={isError ? 'alert' : 'status'}
      className={joinClasses(
        'text-center text-sm font-bold whitespace-pre-line',
        isError ? 'text-[#b3261e]' : 'text-[#1c6b12]',
        className,
      )}
    >
      {text}
    </p>
  );
}
