/*
 * Shows where the code was sent, how long it is valid and when another can be sent, above the code
 * boxes and a button back to the phone number. It keeps no state: the typed code and the reactions
 * to it belong to the caller.
 */
import type { OtpChallenge } from '#rules/records/account.ts';
import { formatFaTime } from '#ui/text/dates.ts';
import { OtpCodeInput } from './OtpCodeInput.tsx';

interface CodeStepProps {
  challenge: OtpChallenge;
  code: string;
  /**
   * Receives digits only, at most `otpLength` of them.
   */
  onCodeChange: (code: string) => void;
  /**
   * Gets the full code as its argument, because the `code` prop still lacks the last digit at that
   * moment.
   */
  onComplete: (code: string) => void;
  /** Returns to the phone number. */
  onPhoneChange: () => void;
  disabled: boolean;
}

export function CodeStep({
  challenge,
  code,
  onCodeChange,
  onComplete,
  onPhoneChange,
  disabled,
}: CodeStepProps) {
  const { maskedPhone, expiresAt, resendAvailableAt } = challenge;
  return (
    <>
      <div className="text-center text-white">
        <p className="font-extrabold">
          کد برای <bdi dir="ltr">{maskedPhone}</bdi> ارسال شد
        </p>
        <p className="mt-1 text-sm text-white/75">
          اعتبار کد تا {formatFaTime(expiresAt)} است. ارسال مجدد بعد از {formatFaTime(resendAvailableAt)}
        </p>
      </div>
      <OtpCodeInput value={code} onChange={onCodeChange} onComplete={onComplete} disabled={disabled} />
      <button
        type="button"
        disabled={disabled}
        className="self-center px-3 py-2 text-sm font-extrabold text-cyan-glow underline underline-offset-4 disabled:opacity-50"
        onClick={onPhoneChange}
      >
        تغییر شماره موبایل
      </button>
    </>
  );
}
