import { needsAppTutorial } from '#core/appTutorial/deviceMark.ts';
import { appTutorialStore } from '#core/appTutorial/store.ts';
import { createId } from '#core/messages/createId.ts';
import { markPendingRoomLeave } from '#core/pendingRoomLeave.ts';
import { sessionStore } from '#core/session/store.ts';
import { isTool } from '#rules/catalogue.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { RoomSettings } from '#rules/records/room.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { canDecide, emit, isMember, sendLeave, sendNow } from '../visit/roomVisit.ts';
import { decide } from './decisions.ts';
import { goToRoomList, type LobbyPage } from './lobbyPage.ts';

/** Owner's actions on a member, who is identified by UUID. */
export type MemberCommand = 'roomKick' | 'roomTransferOwnership' | 'roomChangeTeam';

export function commandMember(page: LobbyPage, command: MemberCommand, userId: UserId) {
  sendNow(page, socketEvents[command], { roomId: page.roomId, userId });
}

function sendReadiness(page: LobbyPage, isReady: boolean) {
  const event = isReady ? socketEvents.roomReady : socketEvents.roomUnready;
  decide(page, 'readiness', event, { roomId: page.roomId });
}

export function setReady(page: LobbyPage, isReady: boolean) {
  if (canDecide(page)) sendReadiness(page, isReady);
}

/** Sent by the page itself, so unlike the user's own choice it may wait for a connection. */
export const withdrawReady = (page: LobbyPage) => sendReadiness(page, false);

export async function startGame(page: LobbyPage) {
  const { isStarting, room } = page.store.getState();
  if (isStarting || !room?.canStart) return;
  page.store.setState({ isStarting: true });
  if (!isTool(room.game.slug) && needsAppTutorial(sessionStore.getState().user)) {
    await appTutorialStore.getState().complete();
  }
  const isOnline = canDecide(page);
  page.store.setState({ isStarting: isOnline });
  if (isOnline)
    decide(page, 'start', socketEvents.roomStartGame, { roomId: page.roomId, startId: createId() });
}

/** Returns false without a connection. */
export function updateRoomSettings(page: LobbyPage, change: { settings: RoomSettings; name: string }) {
  const isOnline = canDecide(page);
  // Nobody else can change them, so they stay what he wants.
  if (isOnline)
    decide(page, 'settings', socketEvents.roomUpdateSettings, { roomId: page.roomId, ...change }, Infinity);
  return isOnline;
}

/** For a user who has just bought the subscription that the room asks for. */
export function enterRoom(page: LobbyPage) {
  page.store.setState({ isSubscriptionNeeded: false });
  emit(page, socketEvents.roomJoin, { roomId: page.roomId, existingMemberOnly: false });
}

/** Does not wait for the server; a failure is shown as a toast. */
function giveUpSeat(page: LobbyPage) {
  markPendingRoomLeave(page.roomId);
  sendLeave(page);
}

export function leaveRoom(page: LobbyPage) {
  giveUpSeat(page);
  goToRoomList(page);
}

/** For a user who does not buy the subscription that the room asks for. A member's own may have ended in the lobby. */
export function leaveWithoutSubscription(page: LobbyPage) {
  const { room } = page.store.getState();
  if (room && isMember(room, page.userId)) giveUpSeat(page);
  page.store.setState({ isLeaving: true });
  page.goTo('/games/list');
}
