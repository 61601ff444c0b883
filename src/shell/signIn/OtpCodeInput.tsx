/*
 * Draws one box for each digit of a one-time code under a transparent text field. Typing and
 * pasting end in the same clean-up, which cuts the text to `otpLength` digits, hands it to the
 * owner of the value and reports a full code. The component itself stores only whether the field
 * has focus.
 */
import { type ClipboardEvent, useEffect, useRef, useState } from 'react';
import { normalizeOtpDigits, otpLength } from './otpInput.ts';

interface OtpCodeInputProps {
  value: string;
  onChange: (value: string) => void;
  onComplete?: (code: string) => void;
  disabled?: boolean;
  /** An empty label is not rendered. */
  label?: string;
  className?: string;
  autoFocus?: boolean;
}

const boxes = Array.from({ length: otpLength }, (_, position) => position);

/** One real input covers the boxes invisibly, so that keyboards can suggest the code from the text message. */
export function OtpCodeInput({
  value,
  onChange,
  onComplete,
  disabled = false,
  label = `کد ${otpLength} رقمی`,
  className = '',
  autoFocus = true,
}: OtpCodeInputProps) {
  const field = useRef<HTMLInputElement>(null);
  const [hasFocus, setHasFocus] = useState(false);

  // Runs again when `disabled` ends, so the user can type on after a refused code without touching
  // the field.
  useEffect(() => {
    if (autoFocus && !disabled) field.current?.focus();
  }, [autoFocus, disabled]);

  // Ignores a seventh digit: after 123456, typing 7 would be cut back to 123456 and submit the
  // same code again. A deletion leaves five digits and passes.
  const acceptTyping = (text: string) => {
    const isSurplus = value.length === otpLength && normalizeOtpDigits(text).length > otpLength;
    if (!isSurplus) accept(text);
  };

  const accept = (text: string) => {
    const code = normalizeOtpDigits(text).slice(0, otpLength);
    onChange(code);
    if (code.length === otpLength) onComplete?.(code);
  };

  // Leaves a paste of fewer than six digits to the browser, whose insertion arrives at
  // `acceptTyping`. A longer one replaces the whole value.
  const acceptPaste = (event: ClipboardEvent) => {
    const pasted = event.clipboardData.getData('text');
    if (normalizeOtpDigits(pasted).length < otpLength) return;
    event.preventDefault();
    accept(pasted);
  };

  // The box for the next digit: two digits highlight index 2, six stay on index 5. Without focus,
  // -1 matches no box.
  const activeBox = hasFocus ? Math.min(value.length, otpLength - 1) : -1;
  return (
    <div className={className}>
      {label && <div className="mb-2 text-sm font-extrabold text-white/90">{label}</div>}
      <div dir="ltr" className={`relative flex justify-center gap-2 ${disabled ? 'opacity-50' : ''}`}>
        {boxes.map((position) => (
          <span
            key={position}
            aria-hidden
            className={`grid h-14 min-w-0 max-w-13 flex-1 place-items-center rounded-xl border-2 text-2xl font-black text-white transition-colors ${
              position === activeBox ? 'border-cyan-glow bg-white/15' : 'border-white/20 bg-white/8'
            }`}
          >
            {value[position]}
          </span>
        ))}
        <input
          ref={field}
          value={value}
          disabled={disabled}
          aria-label={label || 'کد تأیید'}
          type="text"
          inputMode="numeric"
          autoComplete="one-time-code"
          onChange={(event) => acceptTyping(event.target.value)}
          onPaste={acceptPaste}
          onFocus={() => setHasFocus(true)}
          onBlur={() => setHasFocus(false)}
          className="absolute inset-0 size-full cursor-pointer bg-transparent text-base text-transparent caret-transparent opacity-0 outline-none"
        />
      </div>
    </div>
  );
}
