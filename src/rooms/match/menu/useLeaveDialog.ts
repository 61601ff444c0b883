/*
 * Holds the state of a dialog for leaving the match: `open` picks the mode, and `confirm` passes
 * it to leaveMatch and closes the dialog only on success.
 */
import { useState } from 'react';
import { type LeaveDialogMode, leaveMatch } from '../matchCommands.ts';
import type { MatchPage } from '../matchPage.ts';

export function useLeaveDialog(page: MatchPage) {
  const [isOpen, setIsOpen] = useState(false);
  const [mode, setMode] = useState<LeaveDialogMode>('leave');
  const [isLeaving, setIsLeaving] = useState(false);

  const open = (nextMode: LeaveDialogMode) => {
    setMode(nextMode);
    setIsOpen(true);
  };
  const close = () => setIsOpen(false);
  const confirm = async () => {
    setIsLeaving(true);
    const isDone = await leaveMatch(page, mode);
    setIsLeaving(false);
    // After a false result the dialog stays open.
    if (isDone) close();
  };
  return { isOpen, mode, isLeaving, open, close, confirm };
}
