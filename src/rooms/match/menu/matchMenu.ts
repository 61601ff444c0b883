/*
 * Builds the entries of the match menu and the texts of the dialog that confirms a departure. Both
 * depend on whether the match goes on without the player, which `continuesAfterLeave` reads from
 * the catalogue. The functions only compute; the effects of a click come from the actions passed
 * in.
 */
import { findGame } from '#features/game/games.ts';
import { getGameDefinition, isTool } from '#rules/catalogue.ts';
import { gameLeavePenalty } from '#rules/matchPoints.ts';
import type { DropdownMenuItem } from '#ui/dialogs/DropdownMenu.tsx';
import type { LeaveDialogMode } from '../matchCommands.ts';

/** True when the match continues for the others after a player has left. */
export function continuesAfterLeave(gameSlug: string | undefined): boolean {
  // A missing or unknown slug gives false, so the menu then offers the cancel vote.
  return gameSlug !== undefined && getGameDefinition(gameSlug)?.midMatchLeave === 'continue';
}

interface MenuFacts {
  /** Slug of the displayed state; undefined before the first one. */
  playedSlug: string | undefined;
  isTool: boolean;
  continuesAfterLeave: boolean;
  hasVotedCancel: boolean;
  isAdmin: boolean;
}

interface MenuActions {
  openTutorial: () => void;
  sendMove: (type: string) => void;
  openSettings: () => void;
  toggleCancelVote: () => void;
  openLeaveDialog: (mode: LeaveDialogMode) => void;
}

/**
 * The order is fixed: tutorial, the game's own moves, settings, and the red way out last.
 */
export function gameMenuItems(facts: MenuFacts, actions: MenuActions): DropdownMenuItem[] {
  const items: DropdownMenuItem[] = [];
  const game = findGame(facts.playedSlug);
  if (game?.hasTutorial) items.push({ label: 'آموزش بازی', onClick: actions.openTutorial });
  // Before the first state there may be no game, and then only the general entries remain.
  for (const { label, type } of game?.menuMoves ?? []) {
    items.push({ label, onClick: () => actions.sendMove(type) });
  }
  items.push({ label: 'تنظیمات', onClick: actions.openSettings });
  // If the others can play on, there is nothing to vote about, so the menu ends with a plain exit.
  if (facts.continuesAfterLeave) {
    const label = facts.isTool ? 'خروج از ابزار' : 'خروج از بازی';
    return [...items, { label, variant: 'danger', onClick: () => actions.openLeaveDialog('leave') }];
  }
  // An admin sees the same label, but the dialog then cancels the match for everybody instead of
  // leaving it.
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
  const { points, xp } = gameLeavePenalty(gameSlug ?? '');
  const goesOn = continuesAfterLeave(gameSlug);
  // The reassuring text needs both conditions; a game that goes on but costs points falls through
  // to the warning with the numbers.
  if (goesOn && points === 0) return 'با خروج، بازی برای بقیه ادامه پیدا می‌کند و امتیازی از شما کم نمی‌شود.';
  // For chess, with a penalty of 10 XP and 100 points, the sentence names both numbers and ends
  // with a full stop, as the match does not go on.
  const loss = `اگر خارج شوید ${xp} XP و ${points} امتیاز این بازی کم می‌شود`;
  return goesOn ? `${loss}؛ بازی برای بقیه ادامه پیدا می‌کند.` : `${loss}.`;
}

export function getLeaveDialogTexts(mode: LeaveDialogMode, gameSlug: string | undefined): LeaveDialogTexts {
  // Handled first and without regard to the game, because a cancelled match costs nobody points.
  if (mode === 'force_cancel') {
    return {
      title: 'کنسل بازی',
      message: 'بازی برای همه کنسل می‌شود و هیچ امتیازی از شما کم نمی‌شود.',
      confirm: 'تأیید کنسل',
      leaving: 'در حال کنسل...',
    };
  }
  // Without a slug the texts are those of a game, including the warning about the penalty.
  const isToolLeft = gameSlug !== undefined && isTool(gameSlug);
  return {
    title: isToolLeft ? 'خروج از ابزار' : 'خروج از بازی',
    message: isToolLeft ? 'با خروج، ابزار بسته می‌شود.' : getLeaveWarning(gameSlug),
    confirm: 'تأیید خروج',
    leaving: 'در حال خروج...',
  };
}
