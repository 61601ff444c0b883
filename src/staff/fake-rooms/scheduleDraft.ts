/*
 * Turns a fake-room schedule into the text fields of a dialog and back into a request body. A
 * draft starts either from defaults or from a stored schedule, is edited as text, and goes through
 * scheduleBodyOf when it is saved. Numbers stay strings until that last step, where times are
 * normalized too.
 */
import type { FakeRoomSchedule, FakeRoomScheduleBody } from '#rules/records/staffContent.ts';

/** The dialog's fields as typed. */
export interface FakeRoomScheduleDraft {
  /** Empty while no game is chosen. */
  gameId: string;
  startTime: string;
  endTime: string;
  /**
   * Text, so that an empty or half-typed number can be held until scheduleBodyOf converts it.
   */
  maxRooms: string;
  roomLifetimeMinutes: string;
  enabled: boolean;
}

const defaultScheduleTimes = { startTime: '24:00', endTime: '24:00' };

export const newScheduleDraft = (gameId = ''): FakeRoomScheduleDraft => ({
  gameId,
  ...defaultScheduleTimes,
  maxRooms: '6',
  roomLifetimeMinutes: '10',
  enabled: true,
});

export const scheduleToDraft = (schedule: FakeRoomSchedule): FakeRoomScheduleDraft => ({
  gameId: schedule.gameId,
  startTime: schedule.startTime,
  endTime: schedule.endTime,
  maxRooms: String(schedule.maxRooms),
  roomLifetimeMinutes: String(schedule.roomLifetimeMinutes),
  enabled: schedule.enabled,
});

/** The server knows midnight as "00:00" only. */
export function normalizeScheduleTime(text: string): string {
  // Trimmed before the comparison, so " 24:00 " also becomes "00:00"; other text passes on
  // unchecked.
  const time = text.trim();
  return time === '24:00' ? '00:00' : time;
}

/** The server checks times and numbers. */
export const scheduleBodyOf = (draft: FakeRoomScheduleDraft): FakeRoomScheduleBody => ({
  gameId: draft.gameId,
  startTime: normalizeScheduleTime(draft.startTime),
  endTime: normalizeScheduleTime(draft.endTime),
  maxRooms: Number(draft.maxRooms),
  roomLifetimeMinutes: Number(draft.roomLifetimeMinutes),
  enabled: draft.enabled,
});
