import type { Socket } from 'socket.io';
import type { VoiceServerMessages } from '#rules/channel/voice.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { VoiceParticipant } from '#rules/records/voice.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import type { Store } from '../store.ts';
import type { ChannelSocket } from './connection.ts';

/** A member of a room who takes part in its voice. */
export interface VoiceSeat {
  roomId: string;
  /** The user's newest page; messages of older ones are ignored. */
  socket: ChannelSocket;
  participant: VoiceParticipant;
  /** Pages that this one has replaced. */
  olderPages: ChannelSocket[];
}

/** Participants of each room's voice chat. In memory only. */
export function createVoiceSeats(store: Store) {
  const seats = new Map<UserId, VoiceSeat>();

  function othersIn(roomId: string, userId: UserId): VoiceSeat[] {
    const members = store.rooms.get(roomId)?.members ?? [];
    return members.flatMap((member) => {
      const seat = seats.get(member.userId);
      return seat?.roomId === roomId && member.userId !== userId ? seat : [];
    });
  }

  function tellOthers<Event extends keyof VoiceServerMessages>(
    seat: Pick<VoiceSeat, 'participant' | 'roomId'>,
    event: Event,
    news: Omit<VoiceServerMessages[Event], 'roomId'>,
  ) {
    const { participant, roomId } = seat;
    const sockets: Socket[] = othersIn(roomId, participant.userUuid).map(({ socket }) => socket);
    for (const socket of sockets) socket.emit<string>(event, { roomId, ...news });
  }

  function leave(userId: UserId) {
    const seat = seats.get(userId);
    if (!seat) return;
    seats.delete(userId);
    tellOthers(seat, socketEvents.voiceUserLeft, { userId });
  }

  return {
    get: (userId: UserId) => seats.get(userId),
    othersIn,
    tellOthers,
    /** A participant who joins again has a new page, to which the others must connect anew. */
    take(seat: Omit<VoiceSeat, 'olderPages'>) {
      const { participant: user, roomId, socket } = seat;
      const before = seats.get(user.userUuid);
      const isSameRoom = before?.roomId === roomId;
      if (!isSameRoom) leave(user.userUuid);
      const pages = isSameRoom ? [...before.olderPages, before.socket] : [];
      const olderPages = pages.filter((page) => page.connected && page !== socket);
      seats.set(user.userUuid, { ...seat, olderPages });
      if (before && before.socket !== socket) {
        before.socket.emit(socketEvents.voiceReplaced, { roomId: before.roomId });
      }
      tellOthers(seat, socketEvents.voiceUserJoined, { user });
    },
    /** Call it whenever a user's participation may end; does nothing for others. */
    leave,
    /** For a user whose newest page has gone: the ones that it replaced are told, so that they join again. */
    leavePage(userId: UserId) {
      const seat = seats.get(userId);
      leave(userId);
      for (const page of seat?.olderPages ?? []) {
        page.emit(socketEvents.voiceUserLeft, { roomId: seat?.roomId ?? '', userId });
      }
    },
  };
}

export type VoiceSeats = ReturnType<typeof createVoiceSeats>;
