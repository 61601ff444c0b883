/**
 * Types the connection check: an empty message, acknowledged with null.
 */
export interface ConnectionClientMessages {
  'connection:check': Record<string, never>;
}

export interface ConnectionAcknowledgements {
  'connection:check': null;
}
