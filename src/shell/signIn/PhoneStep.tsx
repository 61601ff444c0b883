/*
 * Shows the field for the phone number and a sentence that signing in means accepting the rules,
 * with a button that opens them in a dialog. The number goes to the caller as typed; only the
 * dialog's open state lives here.
 */
import { useState } from 'react';
import { TextField } from '#ui/fields/TextField.tsx';
import { dialogOnDemand } from '#ui/onDemand.tsx';

/**
 * The dynamic import lets the bundler split the rules from the sign-in form; `then` picks the
 * named export.
 */
const RulesDialog = dialogOnDemand(() => import('./RulesDialog.tsx').then((module) => module.RulesDialog));

interface PhoneStepProps {
  phone: string;
  onPhoneChange: (phone: string) => void;
}

export function PhoneStep({ phone, onPhoneChange }: PhoneStepProps) {
  const [areRulesOpen, setAreRulesOpen] = useState(false);
  return (
    <>
      <TextField
        tone="dark"
        label="شماره موبایل"
        type="tel"
        inputMode="tel"
        autoComplete="tel"
        placeholder="مثلا : 09123456789"
        dir="ltr"
        required
        value={phone}
        onChange={(event) => onPhoneChange(event.target.value)}
      />
      <p className="text-center text-sm text-white/80">
        ورود شما به معنی پذیرش{' '}
        <button
          type="button"
          className="font-extrabold text-cyan-glow underline underline-offset-4"
          onClick={() => setAreRulesOpen(true)}
        >
          قوانین نوارو
        </button>{' '}
        می‌باشد
      </p>
      <RulesDialog open={areRulesOpen} onClose={() => setAreRulesOpen(false)} />
    </>
  );
}
