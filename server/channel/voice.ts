import { z } from 'zod';
import { getGameDefinition } from '#rules/catalogue.ts';
import type { ClientEvent, ClientMessages } from '#rules/channel/messages.ts';
import { VOICE_FRAME_SAMPLES } from '#rules/records/voice.ts';
import { formatBanNotice } from '#rules/sharedRules.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { hasSubscription, userOrRefuse } from '../players/account.ts';
import { refuseDuringChatBan, timeoutRefusal } from '../players/restrictions.ts';
import { type Reads, Refusal } from '../refusal.ts';
import { memberOf } from '../rooms/members.ts';
import { type ChannelFamily, listen } from './connection.ts';
import { backlogOf } from './socketInternals.ts';
import type { VoiceSeat } from './voiceSeats.ts';

const longestSignal = 64 * 1024;
const frameBytes = VOICE_FRAME_SAMPLES * 2;
/** What waits longer than half a second is too late to be heard. */
const mostWaiting = 10 * frameBytes;

const roomShape = z.object({ roomId: z.string() });
const signalShape = roomShape
  .extend({
    targetUserId: z.string(),
    kind: z.enum(['offer', 'answer', 'ice', 'playback']),
    sdp: z.string().optional(),
    candidate: z.looseObject({}).optional(),
    ready: z.boolean().optional(),
  })
  .refine((signal) => JSON.stringify(signal).length <= longestSignal);
const frameShape = roomShape.extend({
  /** Unused: the order of frames does not matter here. */
  seq: z.unknown(),
  /** An ArrayBuffer on the client; socket.io gives Node a Buffer. */
  data: z.unknown().pipe(z.instanceof(Buffer).refine(({ length }) => length === frameBytes)),
  targetUserIds: z.array(z.string()).max(100),
});

/** Voice chat of a room. The server only relays signals and audio frames between members. */
export const voiceEvents: ChannelFamily = (context, connection) => {
  const { now, store, voice } = context;
  const { socket, userId } = connection;

  listen(
    connection,
    socketEvents.voiceJoin,
    roomShape,
    ({ roomId }, acknowledge) => {
      const user = userOrRefuse(store, userId);
      const room = store.rooms.get(roomId);
      if (!room || !memberOf(room, userId)) throw new Refusal('اتاق پیدا نشد', 404);
      if (!getGameDefinition(room.slug)?.voiceEnabled) throw new Refusal('این بازی گفت‌وگوی صوتی ندارد.', 409);
      if (timeoutRefusal(user, now())) {
        throw new Refusal(formatBanNotice(user.timeoutReason, user.timeoutUntil), 403);
      }
      refuseDuringChatBan(user, now());
      const { avatarUrl, userId: handle } = user;
      const participant = { userUuid: userId, userId: handle, avatarUrl, isMuted: true, isDeafened: false };
      // The others must know the new participant before he sends them an offer.
      voice.take({ roomId, socket, participant });
      const participants = voice.othersIn(roomId, userId).map((seat) => seat.participant);
      acknowledge({ participants });
    },
    ({ message, status }, _payload, acknowledge) => {
      const error = status === 500 ? 'اتصال به گفت‌وگوی صوتی ناموفق بود.' : message;
      acknowledge({ error });
    },
  );

  /** Listens to an event of a voice participant. Others' messages are ignored without an error: they may be late. */
  function hear<Event extends ClientEvent, Shape extends z.ZodType<{ roomId: string }>>(
    event: Event,
    shape: Shape & Reads<Shape, ClientMessages[Event]>,
    handle: (seat: VoiceSeat, message: z.output<Shape>) => void,
  ) {
    listen<Event, Shape>(
      connection,
      event,
      shape,
      (message) => {
        const seat = voice.get(userId);
        if (seat?.socket === socket && seat.roomId === message.roomId) handle(seat, message);
      },
      () => {},
    );
  }

  /** Listening is free; talking needs a subscription. */
  const mayTalk = () => hasSubscription(userOrRefuse(store, userId), now());

  hear(socketEvents.voiceLeave, roomShape, () => voice.leavePage(userId));
  socket.on('disconnect', () => {
    if (voice.get(userId)?.socket === socket) voice.leavePage(userId);
  });

  hear(socketEvents.voiceMuteState, roomShape.extend({ isMuted: z.boolean() }), (seat, { isMuted }) => {
    if (isMuted === seat.participant.isMuted || (!isMuted && !mayTalk())) return;
    seat.participant.isMuted = isMuted;
    voice.tellOthers(seat, socketEvents.voiceMuteState, { userId, isMuted });
  });

  hear(
    socketEvents.voiceDeafenedState,
    roomShape.extend({ isDeafened: z.boolean() }),
    (seat, { isDeafened }) => {
      if (isDeafened === seat.participant.isDeafened) return;
      seat.participant.isDeafened = isDeafened;
      voice.tellOthers(seat, socketEvents.voiceDeafenedState, { userId, isDeafened });
    },
  );

  hear(socketEvents.voiceSignal, signalShape, ({ roomId }, { targetUserId, ...signal }) => {
    const target = voice.get(targetUserId);
    if (target?.roomId !== roomId || targetUserId === userId) return;
    target.socket.emit(socketEvents.voiceSignal, { ...signal, fromUserId: userId });
  });

  hear(socketEvents.voiceFrame, frameShape, ({ participant, roomId }, { data, targetUserIds }) => {
    if (participant.isMuted || !mayTalk()) return;
    const frame = { roomId, userId, data: new Uint8Array(data).buffer };
    for (const targetId of new Set(targetUserIds)) {
      const target = voice.get(targetId);
      if (target?.roomId !== roomId || targetId === userId) continue;
      // Not volatile: of the frames that an uneven line delivers at once, only the first would be sent on.
      if (backlogOf(target.socket.conn) < mostWaiting) target.socket.emit(socketEvents.voiceFrame, frame);
    }
  });
};
