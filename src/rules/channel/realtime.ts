/*
 * Types player input to the server and the snapshots it sends.
 */
import type { GameInputMessage, GameSnapshotMessage } from '../records/realtime.ts';

export interface RealtimeClientMessages {
  'game:input': GameInputMessage;
}

export interface RealtimeServerMessages {
  'game:snapshot': GameSnapshotMessage;
}
