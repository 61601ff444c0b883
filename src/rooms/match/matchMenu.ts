/*
 * Builds the game menu and the texts of the leave dialog from plain facts about the match, without
 * reading a store or sending anything. The menu hands a mode to openLeaveDialog, and
 * getLeaveDialogTexts takes such a mode to choose its texts. Whether the match goes on without the
 * leaver decides both the last entries of the menu and the warning.
 */
import { getGameDefinition, isTool } from '#runtime/rules/catalogue.ts';
import { getLeavePenalty } from '#runtime/rules/matchPoints.ts';
import type { DropdownMenuItem } from '#ui/dialogs/DropdownMenu.tsx';
import type { LeaveDialogMode } from './matchCommands.ts';

const gamesWithTutorial = ['billiards', 'chess', 'quoridor', 'tic_tac_toe', 'hokm_pasoor', 'ludo'];

/** The match goes on for the others when somebody leaves. */
export function continuesAfterLeave(gameSlug: string | undefined): boolean {
  // A missing slug, or one without a definition, counts as a match that does not go on.
  return gameSlug !== undefined && getGameDefinition(gameSlug)?.midMatchLeave === 'continue';
}

interface MenuFacts {
  /** Of the state on the board; missing before one has come. */
  playedSlug: string | undefined;
  isTool: boolean;
  continuesAfterLeave: boolean;
  hasVotedCancel: boolean;
  isAdmin: boolean;
}

interface MenuActions {
  openTutorial: () => void;
  throwBomb: () => void;
  openSettings: () => void;
  toggleCancelVote: () => void;
  openLeaveDialog: (mode: LeaveDialogMode) => void;
}

export function getGameMenuItems(facts: MenuFacts, actions: MenuActions): DropdownMenuItem[] {
  const items: DropdownMenuItem[] = [];
  if (gamesWithTutorial.includes(facts.playedSlug ?? '')) {
    items.push({ label: 'آموزش بازی', onClick: actions.openTutorial });
  }
  if (facts.playedSlug === 'hot_potato') {
    items.push({ label: 'پرتاب خودکار بمب', onClick: actions.throwBomb });
  }
  items.push({ label: 'تنظیمات', onClick: actions.openSettings });
  // Where the others play on, the vote to cancel is left out and leaving is the last entry.
  if (facts.continuesAfterLeave) {
    const label = facts.isTool ? 'خروج از ابزار' : 'خروج از بازی';
    return [...items, { label, variant: 'danger', onClick: () => actions.openLeaveDialog('leave') }];
  }
  // The last entry looks the same to everybody, but an admin opens the dialog that cancels the
  // match for all, and others the one for leaving.
  const mode = facts.isAdmin ? 'force_cancel' : 'leave';
  return [
    ...items,
    { label: facts.hasVotedCancel ? 'برداشتن لغو' : 'لغو بازی', onClick: actions.toggleCancelVote },
    { label: 'کنسل بازی', variant: 'danger', onClick: () => actions.openLeaveDialog(mode) },
  ];
}

interface LeaveDialogTexts {
  title: string;
  message: string;
  confirm: string;
  leaving: string;
}

function getLeaveWarning(gameSlug: string | undefined): string {
  const { points, xp } = getLeavePenalty(gameSlug ?? '');
  const goesOn = continuesAfterLeave(gameSlug);
  if (goesOn && points === 0) return 'با خروج، بازی برای بقیه ادامه پیدا می‌کند و امتیازی از شما کم نمی‌شود.';
  // Has no end punctuation yet, as the return adds either a further clause or a full stop.
  const loss = `اگر خارج شوید ${xp} XP و ${points} امتیاز این بازی کم می‌شود`;
  return goesOn ? `${loss}؛ بازی برای بقیه ادامه پیدا می‌کند.` : `${loss}.`;
}

export function getLeaveDialogTexts(mode: LeaveDialogMode, gameSlug: string | undefined): LeaveDialogTexts {
  if (mode === 'force_cancel') {
    return {
      title: 'کنسل بازی',
      message: 'بازی برای همه کنسل می‌شود و هیچ امتیازی از شما کم نمی‌شود.',
      confirm: 'تأیید کنسل',
      leaving: 'در حال کنسل...',
    };
  }
  // Without a slug the texts are those of a game, not of a tool.
  const isToolLeft = gameSlug !== undefined && isTool(gameSlug);
  return {
    title: isToolLeft ? 'خروج از ابزار' : 'خروج از بازی',
    message: isToolLeft ? 'با خروج، ابزار بسته می‌شود.' : getLeaveWarning(gameSlug),
    confirm: 'تأیید خروج',
    leaving: 'در حال خروج...',
  };
}
