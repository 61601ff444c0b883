import type { Socket } from 'socket.io';
import type { VoiceServerMessages } from '#runtime/rules/channel/voice.ts';
import type { VoiceParticipant } from '#runtime/rules/records/voice.ts';
import { socketEvents } from '#runtime/rules/socketEvents.ts';
import type { Store } from '../store.ts';
import type { ChannelSocket } from './connection.ts';

/** A member of a room who takes part in its voice. */
export interface VoiceSeat {
  roomId: string;
  /** The newest page of the user: older ones are not heard any more. */
  socket: ChannelSocket;
  participant: VoiceParticipant;
}

/** Who is in which room's voice. Nothing of it outlives the connections. */
export function createVoiceSeats(store: Store) {
  const seats = new Map<string, VoiceSeat>();

  function othersIn(roomId: string, userId: string): VoiceSeat[] {
    const members = store.rooms.get(roomId)?.members ?? [];
    return members.flatMap((member) => {
      const seat = seats.get(member.userId);
      return seat?.roomId === roomId && member.userId !== userId ? seat : [];
    });
  }

  function tellOthers<Event extends keyof VoiceServerMessages>(
    seat: VoiceSeat,
    event: Event,
    news: Omit<VoiceServerMessages[Event], 'roomId'>,
  ) {
    const { participant, roomId } = seat;
    const sockets: Socket[] = othersIn(roomId, participant.userUuid).map(({ socket }) => socket);
    for (const socket of sockets) socket.emit<string>(event, { roomId, ...news });
  }

  function leave(userId: string) {
    const seat = seats.get(userId);
    if (!seat) return;
    seats.delete(userId);
    tellOthers(seat, socketEvents.voiceUserLeft, { userId });
  }

  return {
    get: (userId: string) => seats.get(userId),
    othersIn,
    tellOthers,
    /** Whoever is in already has come back with a new page, to which the others must connect anew. */
    take(seat: VoiceSeat) {
      const { participant: user, roomId } = seat;
      if (seats.get(user.userUuid)?.roomId !== roomId) leave(user.userUuid);
      seats.set(user.userUuid, seat);
      tellOthers(seat, socketEvents.voiceUserJoined, { user });
    },
    /** For everything that ends a user's part in it; does nothing for others. */
    leave,
  };
}

export type VoiceSeats = ReturnType<typeof createVoiceSeats>;
