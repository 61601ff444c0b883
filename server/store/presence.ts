import type { UserId } from '#rules/records/ids.ts';

/** When a user was connected, by the day in Tehran on which the visits began. */
export interface VisitDay {
  /** User UUID and day, joined by ":". */
  id: string;
  userId: UserId;
  /**
   * Times at which he came and left in turn, in milliseconds since the epoch. The last visit is still going on when
   * their number is odd.
   */
  times: number[];
}

/** One hour in which the server ran. */
export interface OnlineHour {
  /** Hours since the epoch in Tehran's time, as text. */
  id: string;
  /** The largest number of users who were online at the same time. */
  peak: number;
  /** The last time at which the server is known to have run, in milliseconds since the epoch. */
  lastAt: number;
}
