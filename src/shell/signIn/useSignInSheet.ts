/*
 * Decides when the sign-in sheet is open, and whether staff opened it during a lockdown.
 */
import { useEffect, useState } from 'react';
import type { SessionStatus } from '#core/session/sessionState.ts';

interface SignInConditions {
  status: SessionStatus;
  isStarted: boolean;
  isRestricted: boolean;
  isLockedDown: boolean;
}

/** Keeps the sheet open for everyone who is not signed in; staff can open it above a lockdown. */
export function useSignInSheet({ status, isStarted, isRestricted, isLockedDown }: SignInConditions) {
  const [isOpen, setIsOpen] = useState(false);
  const [isForStaff, setIsForStaff] = useState(false);

  // Other statuses, such as `loading`, leave the sheet as it is, so it does not close during a
  // request.
  useEffect(() => {
    if (!isStarted) return;
    if (status === 'anonymous') setIsOpen(true);
    if (status === 'authenticated') setIsOpen(false);
  }, [isStarted, status]);

  useEffect(() => {
    if (isRestricted) setIsOpen(false);
  }, [isRestricted]);

  // The flag falls once the lockdown ends, a restriction applies or sign-in succeeds. The
  // comparison below keeps the update during rendering from looping.
  const isStaffEntry = isForStaff && isLockedDown && !isRestricted && status !== 'authenticated';
  if (isForStaff !== isStaffEntry) setIsForStaff(isStaffEntry);

  const openForStaff = () => {
    setIsForStaff(true);
    setIsOpen(true);
  };
  return { isOpen, isForStaff: isStaffEntry, openForStaff };
}
