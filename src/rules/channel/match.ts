/*
 * Types the messages of a match in both directions, each map going from event name to payload. The
 * maps for the whole channel extend these, so an event added here is known there too.
 */
import type {
  GameActionMessage,
  GameEventsMessage,
  GameFinishedMessage,
  GameLeaveMessage,
  GameRejectedMessage,
  GameStateMessage,
  GameSyncMessage,
  LeaveAnswer,
  LoadingGate,
  MatchReference,
  RoomErrorMessage,
  RoomGameStartedMessage,
} from '../records/match.ts';

export interface MatchClientMessages {
  'game:action': GameActionMessage;
  'game:sync-request': MatchReference;
  'game:client-ready': MatchReference;
  'game:cancel-request': MatchReference;
  'game:leave': GameLeaveMessage;
}

/**
 * Of the match events only leaving is acknowledged; listeners for the others get no callback.
 */
export interface MatchAcknowledgements {
  'game:leave': LeaveAnswer;
}

export interface MatchServerMessages {
  'room:game-started': RoomGameStartedMessage;
  'game:loading-state': LoadingGate;
  'game:sync': GameSyncMessage;
  'game:state': GameStateMessage;
  'game:events': GameEventsMessage;
  'game:rejected': GameRejectedMessage;
  'game:finished': GameFinishedMessage;
  'game:error': RoomErrorMessage;
}
