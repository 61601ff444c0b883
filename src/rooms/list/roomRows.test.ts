/*
 * Checks the status chip and the refusal message of a room together, since both are worked out
 * from the same fields but in a different order.
 */
import { expect, test } from 'vitest';
import type { RoomListItem } from '#rules/records/room.ts';
import { canEnter, closedReason, roomStatusChip } from './roomRows.ts';

/**
 * A room that can be entered, with one of two seats taken; each case below changes only what
 * matters to it.
 */
const waiting: RoomListItem = {
  id: 'r',
  name: 'اتاق',
  status: 'waiting',
  currentPlayerCount: 1,
  maxPlayers: 2,
  isLocked: false,
  canJoin: true,
  wasRemoved: false,
  hasReportedPlayer: false,
  ownerId: 'o',
  ownerUserId: '1',
  ownerAvatarUrl: null,
  hasHumanPlayers: true,
  players: [],
  createdAt: '2024-01-01',
};

// The columns are title, changed fields, chip label and refusal, where null means that the user
// can enter. A full match shows the difference in order: its chip names the match, but its refusal
// names the lack of seats.
test.each<[string, Partial<RoomListItem>, string, string | null]>([
  ['a free seat', {}, 'در حال انتظار', null],
  ['a private room to which the player was invited', { isLocked: true }, 'در حال انتظار', null],
  [
    'a private room',
    { isLocked: true, canJoin: false },
    'در حال انتظار',
    'ورود به این اتاق فقط با دعوت امکان‌پذیر است',
  ],
  ['no free seat', { currentPlayerCount: 2, canJoin: false }, 'اتاق پر شده', 'اتاق پر است'],
  ['no free seat beside his own', { currentPlayerCount: 2 }, 'اتاق پر شده', null],
  [
    'a match before which a player left',
    { status: 'in_game', canJoin: false },
    'در حال بازی',
    'بازی در حال انجام است',
  ],
  ['a full match', { status: 'in_game', currentPlayerCount: 2 }, 'در حال بازی', 'اتاق پر است'],
  ['an ended room', { status: 'finished' }, 'بازی تمام شده', 'امکان ورود به این اتاق وجود ندارد'],
  [
    'an owner who has removed the player',
    { canJoin: false, wasRemoved: true },
    'اخراج شده‌اید',
    'شما از این اتاق اخراج شده‌اید',
  ],
  ['a player who may not enter', { canJoin: false }, 'در حال انتظار', 'امکان ورود به این اتاق وجود ندارد'],
])('a room with %s', (_, change, label, reason) => {
  const room = { ...waiting, ...change };
  expect(roomStatusChip(room).label).toBe(label);
  // `closedReason` is asked only about closed rooms, because it returns a refusal for an open one
  // too.
  expect(canEnter(room) ? null : closedReason(room)).toBe(reason);
});
