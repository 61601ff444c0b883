import { aiReplyDefaults } from '#runtime/rules/administrativeDefaults.ts';
import type { ServerContext } from '../context.ts';
import { chatBanRefusal } from '../players/restrictions.ts';
import { isActedAs } from '../rooms/members.ts';
import { postRoomMessage } from '../rooms/roomChat.ts';
import { describeMessage } from '../social/messageText.ts';

/** The first row whose pattern the message matches has the possible answers. */
const replies: [RegExp, string[]][] = [
  [/سلام|درود|hello|\bhi\b/i, ['سلام! 👋', 'سلام، بازی خوبی داشته باشی', 'درود 🙂']],
  [/خداحافظ|بای|فعلا/, ['فعلاً 👋', 'تا بازی بعد!']],
  [/آفرین|عالی|دمت|ایول/, ['ممنون 🙏', 'تو هم خوب بازی می‌کنی']],
  [/شروع|آماده|بزن بریم|زود باش/, ['من آماده‌ام', 'بزن بریم!']],
  [/[?؟]/, ['نمی‌دونم 😅', 'بازی کنیم معلوم می‌شه']],
  [/(?:)/, ['👍', '🙂', 'باشه', 'موفق باشی']],
];

/** One of the room's bots answers a person's message after a moment; a newer message restarts the wait. */
export function answerInRoom(context: ServerContext, roomId: string, message: string) {
  const { alarms, now, random, store } = context;
  const { enabled, maxBotRepliesPerRoom, replyDelayMaxSeconds, replyDelayMinSeconds } = aiReplyDefaults;
  const pick = <T>(choices: readonly T[]) => choices[Math.floor(random() * choices.length)];
  const readBots = () =>
    store.rooms
      .get(roomId)
      ?.members.filter(({ isBot, userId }) => isBot && !isActedAs(context, userId))
      .flatMap(({ userId }) => store.users.get(userId) ?? [])
      .filter((bot) => !chatBanRefusal(bot, now())) ?? [];
  if (!enabled || readBots().length === 0) return;

  const delay = replyDelayMinSeconds + random() * (replyDelayMaxSeconds - replyDelayMinSeconds);
  alarms.set(`chat-reply:${roomId}`, now() + delay * 1000, () => {
    const room = store.rooms.get(roomId);
    const bot = pick(readBots());
    const written = store.roomMessages
      .find('room', roomId)
      .filter(({ userUuid }) => store.users.get(userUuid)?.bot);
    const text = pick(replies.find(([pattern]) => pattern.test(describeMessage(message)))?.[1] ?? []);
    if (room && bot && text && written.length < maxBotRepliesPerRoom) {
      postRoomMessage(context, room, bot, text);
    }
  });
}
