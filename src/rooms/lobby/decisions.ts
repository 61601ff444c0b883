import type { Socket } from 'socket.io-client';
import { getSocket } from '#core/channel.ts';
import type { ClientMessages } from '#rules/channel/messages.ts';
import type { LobbyPage } from './lobbyPage.ts';

/** Later the user may have changed his mind. */
const usualMs = 10_000;

export type DecisionKind = 'readiness' | 'settings' | 'start';

/** What the user has decided about a waiting room, until the server has answered. */
export interface Decision {
  /** Milliseconds since the epoch on the device's clock. */
  validUntil: number;
  send: () => void;
}

type DecisionEvent = 'room:ready' | 'room:unready' | 'room:update-settings' | 'room:start-game';

/** Sends a decision, also to the next connection if this one is lost before the server has answered. */
export function decide<Event extends DecisionEvent>(
  { store, token }: LobbyPage,
  kind: DecisionKind,
  event: Event,
  message: ClientMessages[Event],
  validMs = usualMs,
) {
  const settle = () => {
    const { decisions, isStarting } = store.getState();
    const open = [...decisions].filter(([, known]) => known !== decision);
    store.setState({ decisions: new Map(open), isStarting: isStarting && kind !== 'start' });
  };
  const decision: Decision = {
    validUntil: Date.now() + validMs,
    send() {
      const socket: Socket = getSocket(token);
      // Rejected when the connection is lost.
      socket.emitWithAck<string>(event, message).then(settle, () => {});
    },
  };
  store.setState(({ decisions }) => ({ decisions: new Map(decisions).set(kind, decision) }));
  decision.send();
}

/** For a page that has joined its waiting room again. */
export function repeatDecisions({ store }: LobbyPage) {
  const open = [...store.getState().decisions].filter(([, { validUntil }]) => Date.now() < validUntil);
  store.setState({ decisions: new Map(open), isStarting: open.some(([kind]) => kind === 'start') });
  for (const [, { send }] of open) send();
}
