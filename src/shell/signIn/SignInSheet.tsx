/*
 * Leads the user through signing in: phone number, code and, if a registration is pending, the
 * display name. The step follows from what is pending in the session store, so a successful
 * request moves the form on by changing the store. Errors arrive the same way, and an effect sorts
 * them into a connection error for the caller, a toast, a countdown or a text in the form. Once
 * the session is authenticated, the sheet asks to be closed and opens the games page, except on a
 * payment result.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useNavigate } from 'react-router';
import { useStore } from 'zustand';
import { isSessionInvalidMessage } from '#core/credentials/classifyAuthError.ts';
import { DeviceAuthError } from '#core/credentials/deviceAuthError.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { translateServerMessage } from '#core/messages/translateServerMessage.ts';
import { isWrongCode } from '#core/session/signIn.ts';
import { sessionStore } from '#core/session/store.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { BottomSheet } from '#ui/dialogs/BottomSheet.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import type { Layer } from '#ui/layers.ts';
import { useSecondsUntil } from '../gates/useSecondsUntil.ts';
import { isPaymentResult } from '../pagePlace.ts';
import { CodeStep } from './CodeStep.tsx';
import { otpLength, parseRetryAfterSeconds } from './otpInput.ts';
import { PhoneStep } from './PhoneStep.tsx';

interface SignInSheetProps {
  open: boolean;
  onClose?: () => void;
  dismissible?: boolean;
  layer?: Layer;
  /**
   * Receives network failures, which the form itself does not display.
   */
  onConnectionError?: (error: DeviceAuthError) => void;
}

const stepTexts = {
  phone: { title: 'ورود / ثبت نام', button: 'ارسال کد' },
  code: { title: 'کد تایید', button: 'تایید کد' },
  name: { title: 'تکمیل ثبت نام', button: 'تکمیل ثبت نام' },
};

export function SignInSheet({
  open,
  onClose,
  dismissible = false,
  layer = 'signIn',
  onConnectionError,
}: SignInSheetProps) {
  const navigate = useNavigate();
  const session = useStore(sessionStore);
  const { status, error, errorKind, errorRetryAfter, pendingChallenge, pendingRegistration } = session;
  const [phone, setPhone] = useState('');
  const [code, setCode] = useState('');
  const [fullName, setFullName] = useState('');
  /** When the server accepts the next attempt, milliseconds since the epoch; 0 without a wait. */
  const [retryAt, setRetryAt] = useState(0);
  const secondsLeft = useSecondsUntil(retryAt);

  const isLoading = status === 'loading';
  // A pending registration wins over a challenge that may still be stored beside it.
  const step = pendingRegistration ? 'name' : pendingChallenge ? 'code' : 'phone';

  // Both go together, since a remaining wait would cover any later error text and keep the button
  // disabled.
  const forgetError = () => {
    session.clearError();
    setRetryAt(0);
  };

  const submit = async (completedCode?: string) => {
    // The Enter key submits the form, even while its button is disabled.
    if (sessionStore.getState().status === 'loading') return;
    forgetError();
    try {
      if (step === 'name') await session.completeRegistration({ fullName: fullName.trim() });
      else if (step === 'code') {
        // The last digit submits at once, when `code` in this closure is still the value before
        // it; hence the argument. The button and the Enter key pass none and use the state.
        const typed = completedCode ?? code;
        if (typed.length === otpLength) await session.verifyOtp(typed);
      } else {
        // Digits typed for an earlier challenge must not appear in the boxes of the next one.
        setCode('');
        await session.requestLoginOtp(phone);
      }
    } catch (error) {
      // The session store keeps the error, and the sheet shows it from there.
      if (isWrongCode(error)) setCode('');
    }
  };

  // Dropping the challenge is what leads back to the first step, as `step` is derived from it. The
  // phone number stays filled in for correction.
  const changePhone = () => {
    setCode('');
    forgetError();
    session.clearPendingChallenge();
  };

  // As an effect event it uses the current `session` without being a dependency, so the effect
  // below runs for a change of `open` and not for each render.
  const onClosed = useEffectEvent(forgetError);
  useEffect(() => {
    if (!open) onClosed();
  }, [open]);

  const onSignedIn = useEffectEvent(() => {
    setFullName('');
    onClose?.();
    if (!isPaymentResult(location.pathname)) navigate('/games', { replace: true });
  });
  useEffect(() => {
    if (open && status === 'authenticated') onSignedIn();
  }, [open, status]);

  // The first two cases clear the stored error because it is reported outside the form. Otherwise
  // it stays in the store for `errorText`. A wait of 42 seconds sets `retryAt` 42,000 ms ahead,
  // and the countdown then takes the place of the text.
  const onError = useEffectEvent((text: string) => {
    const seconds = parseRetryAfterSeconds(text, errorRetryAfter);
    if (errorKind === 'network') {
      session.clearError();
      onConnectionError?.(new DeviceAuthError('network', text));
    } else if (isSessionInvalidMessage(text)) {
      session.clearError();
      showToast(text, 'error', 6500);
    } else if (seconds) setRetryAt(Date.now() + seconds * 1000);
  });
  useEffect(() => {
    if (open && error) onError(error);
  }, [open, error]);

  // Removes the message when the countdown ends. The check of `retryAt` spares errors without a
  // wait, which would otherwise vanish as soon as this effect ran.
  useEffect(() => {
    if (retryAt > 0 && secondsLeft === 0) onClosed();
  }, [retryAt, secondsLeft]);

  const waitText = secondsLeft > 0 ? `لطفاً ${secondsLeft} ثانیه دیگر صبر کنید` : '';
  // Network errors are left out, so their text does not flash up before the effect hands them on.
  const errorText = error && errorKind !== 'network' ? translateServerMessage(error) : '';
  const message = waitText || errorText;

  return (
    <BottomSheet
      isOpen={open}
      onClose={() => onClose?.()}
      dismissible={dismissible}
      title={stepTexts[step].title}
      layer={layer}
    >
      <form
        dir="rtl"
        className="flex flex-col gap-4 px-5 pt-2 pb-6"
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and reload the page.
          event.preventDefault();
          submit();
        }}
      >
        {step === 'phone' && <PhoneStep phone={phone} onPhoneChange={setPhone} />}
        {step === 'code' && pendingChallenge && (
          <CodeStep
            challenge={pendingChallenge}
            code={code}
            onCodeChange={setCode}
            onComplete={submit}
            onPhoneChange={changePhone}
            disabled={isLoading}
          />
        )}
        {step === 'name' && (
          <TextField
            tone="dark"
            label="نام نمایشی"
            autoComplete="name"
            required
            minLength={1}
            maxLength={128}
            placeholder="مثلاً: آرش یا نیلوفر"
            value={fullName}
            onChange={(event) => setFullName(event.target.value)}
          />
        )}
        {message && (
          <p
            role="alert"
            className="max-h-40 overflow-y-auto rounded-xl bg-coral/20 px-4 py-3 text-sm leading-6 font-bold whitespace-pre-line text-white"
          >
            {message}
          </p>
        )}
        <Button3D
          text={isLoading ? 'لطفا صبر کنید...' : stepTexts[step].button}
          color="green"
          width="100%"
          height="50px"
          disabled={isLoading || secondsLeft > 0}
          onClick={() => submit()}
        />
        {dismissible && <Button3D text="بستن" width="100%" height="44px" onClick={() => onClose?.()} />}
      </form>
    </BottomSheet>
  );
}
