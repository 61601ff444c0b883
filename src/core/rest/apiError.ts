/** Thrown by REST calls when the server refuses them or cannot be reached. */
export class ApiError extends Error {
  override name = 'ApiError';
  /** HTTP status; 0 without a response. */
  readonly statusCode: number;
  /** Seconds to wait, an integer. */
  readonly retryAfter?: number;
  /** The server's own code, such as "DAILY_GAME_LIMIT". */
  readonly code?: string;
  /** ISO time at which a restriction ends. */
  readonly timeoutUntil?: string;
  readonly timeoutReason?: string;

  constructor(
    message: string,
    statusCode: number,
    retryAfter?: number,
    code?: string,
    timeoutUntil?: string,
    timeoutReason?: string,
  ) {
    super(message);
    this.statusCode = statusCode;
    this.retryAfter = retryAfter;
    this.code = code;
    this.timeoutUntil = timeoutUntil;
    this.timeoutReason = timeoutReason;
  }
}

/** Whether the server may never have received the request, or its answer was lost. */
export const isUnanswered = (error: unknown): boolean => error instanceof ApiError && error.statusCode === 0;
