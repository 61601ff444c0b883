import { createStore } from 'zustand/vanilla';
import type {
  GameActionMessage,
  GameEventsMessage,
  GameState,
  GameSyncMessage,
} from '#rules/records/match.ts';
import { getDevPausedAt } from '#rules/sharedRules.ts';
import { holdGameClock, recordServerTime } from './clock.ts';
import { MatchEventQueue } from './matchEventQueue.ts';

/** A move of the user that the server has not confirmed yet. */
interface PendingAction {
  actionId: string;
  type: string;
  predictedState: GameState;
}

/** A move that the user has made. */
export interface SentMove {
  message: GameActionMessage;
  /** Milliseconds since the epoch on the device's clock. */
  sentAt: number;
  /** The latest version on which it means the same, as only other players have left since it was made. */
  validOn: number;
}

interface MatchSyncState {
  roomId: string | null;
  matchId: string | null;
  gameSlug: string | null;
  /** 0 without a match; the server counts from 1. */
  version: number;
  /** The latest state from the server. */
  confirmedState: GameState | null;
  /** The prediction after the newest pending move, else the confirmed state. */
  presentedState: GameState | null;
  /** Oldest first. */
  pendingActions: PendingAction[];
  /** The latest one, until the server answers it or sends a newer state instead. */
  sentMove: SentMove | null;
  /** Events since the last state; one queue until the page is reloaded. */
  animationQueue: MatchEventQueue;
}

/** A complete state. The clock is adjusted only when `serverTime` is present. */
type MatchSnapshot = Omit<GameSyncMessage, 'serverTime' | 'loadingGate'> & { serverTime?: number };

const emptyMatch: Omit<MatchSyncState, 'animationQueue'> = {
  roomId: null,
  matchId: null,
  gameSlug: null,
  version: 0,
  confirmedState: null,
  presentedState: null,
  pendingActions: [],
  sentMove: null,
};

/** The client's copy of the running match. A reload empties it; the server fills it again. */
export const matchSyncStore = createStore<MatchSyncState>()(() => ({
  ...emptyMatch,
  animationQueue: new MatchEventQueue(),
}));

matchSyncStore.subscribe(({ confirmedState }) => holdGameClock(getDevPausedAt(confirmedState)));

type VersionReference = Pick<MatchSnapshot, 'matchId' | 'version'>;

/**
 * Whether the server still has to judge a move that the user has made on this version. The board must not get the same
 * state once more then, as it would take the move back.
 */
export function isMoveAwaited({ matchId, version }: VersionReference): boolean {
  const held = matchSyncStore.getState();
  const sentOn = held.sentMove?.message.baseVersion;
  return held.matchId === matchId && held.version === version && sentOn === version;
}

const isOutdated = (snapshot: VersionReference) => {
  const { matchId, version } = matchSyncStore.getState();
  return (matchId === snapshot.matchId && version > snapshot.version) || isMoveAwaited(snapshot);
};

const present = (confirmedState: GameState | null, pendingActions: PendingAction[]) => ({
  confirmedState,
  pendingActions,
  presentedState: pendingActions.at(-1)?.predictedState ?? confirmedState,
});

function takeWhole({ roomId, matchId, gameSlug, version, state }: MatchSnapshot) {
  matchSyncStore.setState({ roomId, matchId, gameSlug, version, sentMove: null, ...present(state, []) });
}

export function setBootstrap(snapshot: MatchSnapshot) {
  if (isOutdated(snapshot)) return;
  recordServerTime(snapshot.serverTime);
  takeWhole(snapshot);
}

export function applySync(snapshot: MatchSnapshot) {
  recordServerTime(snapshot.serverTime);
  if (!isOutdated(snapshot)) takeWhole(snapshot);
}

/** What has become of the sent move by the time of these events. */
function followSentMove({ events, fromVersion, state, toVersion }: GameEventsMessage): SentMove | null {
  const { sentMove } = matchSyncStore.getState();
  if (!sentMove || events.some(({ actionId }) => actionId === sentMove.message.actionId)) return null;
  const isSameTurn =
    state.status === 'playing' &&
    fromVersion === sentMove.validOn &&
    events.every(({ type }) => type === 'match.player_left');
  return isSameTurn ? { ...sentMove, validOn: toVersion } : sentMove;
}

export function applyEvents(message: GameEventsMessage) {
  recordServerTime(message.serverTime);
  const held = matchSyncStore.getState();
  if (held.matchId !== null && held.matchId !== message.matchId) return;
  if (message.toVersion <= held.version) return;
  const { roomId, matchId, gameSlug, toVersion: version, state } = message;
  if (hasVersionGap(message)) {
    takeWhole({ roomId, matchId, gameSlug, version, state });
    return;
  }
  const answered = new Set(message.events.map((event) => event.actionId));
  const pendingActions = held.pendingActions.filter(({ actionId }) => !answered.has(actionId));
  matchSyncStore.setState({
    roomId,
    matchId,
    gameSlug,
    version,
    sentMove: followSentMove(message),
    ...present(state, pendingActions),
  });
  held.animationQueue.enqueue(message.events);
}

/** True when messages between the current version and this one are missing. */
export function hasVersionGap({ fromVersion }: Pick<GameEventsMessage, 'fromVersion'>): boolean {
  const { version } = matchSyncStore.getState();
  return version > 0 && fromVersion > version;
}

export const keepSentMove = (message: GameActionMessage) =>
  matchSyncStore.setState({ sentMove: { message, sentAt: Date.now(), validOn: message.baseVersion } });

export function beginPrediction(actionId: string, type: string, predictedState: GameState) {
  const { confirmedState, pendingActions } = matchSyncStore.getState();
  matchSyncStore.setState(present(confirmedState, [...pendingActions, { actionId, type, predictedState }]));
}

/** For a refused move, with or without a prediction. */
export function rejectPrediction(actionId: string) {
  const { confirmedState, pendingActions, sentMove } = matchSyncStore.getState();
  const left = pendingActions.filter((action) => action.actionId !== actionId);
  matchSyncStore.setState({
    ...present(confirmedState, left),
    sentMove: sentMove?.message.actionId === actionId ? null : sentMove,
  });
}

export function clearMatch() {
  matchSyncStore.getState().animationQueue.clear();
  matchSyncStore.setState(emptyMatch);
}
