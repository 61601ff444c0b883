import type { z } from 'zod';
import type { UserId } from '#rules/records/ids.ts';

interface RefusalDetails {
  code?: string;
  /** What the player reads whom the message names. */
  own?: { userId: UserId; message: string };
  /** Seconds until the same call may be tried again. */
  retryAfter?: number;
  timeoutUntil?: string;
  timeoutReason?: string;
}

/** An error whose message the player sees: English texts that the client translates, or ready Persian ones. */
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

type KeyOf<T> = T extends unknown ? keyof T : never;

/** Compile-time check that a schema accepts everything that the client sends and names every field. */
export type Reads<Shape extends z.ZodType, Sent> = [Sent] extends [z.input<Shape>]
  ? KeyOf<Sent> extends KeyOf<z.input<Shape>>
    ? unknown
    : 'The client sends a field that this shape does not name'
  : 'The client sends something else than this shape takes';

/** Returns the parsed value; throws a `Refusal` with the schema's own message when it does not match. */
export function checkInput<Shape extends z.ZodType>(shape: Shape, value: unknown): z.output<Shape> {
  const read = shape.safeParse(value, { error: () => 'Invalid request' });
  if (read.success) return read.data;
  throw new Refusal(read.error.issues[0]?.message ?? 'Invalid request');
}
