import type { z } from 'zod';

interface RefusalDetails {
  code?: string;
  /** Seconds until the same call may be tried again. */
  retryAfter?: number;
  timeoutUntil?: string;
  timeoutReason?: string;
}

/** A "no" that the player is told: English texts that the client translates, or ready Persian ones. */
export class Refusal extends Error {
  readonly status: number;
  readonly details: RefusalDetails;

  constructor(message: string, status = 400, details: RefusalDetails = {}) {
    super(message);
    this.name = 'Refusal';
    this.status = status;
    this.details = details;
  }
}

/** Gives the value when it has the shape; else refuses with the shape's own text for what is wrong. */
export function checkInput<T>(shape: z.ZodType<T>, value: unknown): T {
  const read = shape.safeParse(value, { error: () => 'Invalid request' });
  if (read.success) return read.data;
  throw new Refusal(read.error.issues[0]?.message ?? 'Invalid request');
}
