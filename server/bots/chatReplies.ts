import { chatMessageMaxLength } from '#runtime/rules/sharedRules.ts';
import type { ServerContext } from '../context.ts';
import type { ChatLine } from '../outside/aiGateway.ts';
import { aiStandIn } from '../outside/aiStandIn.ts';
import { ageOn } from '../players/persianDate.ts';
import { chatBanRefusal } from '../players/restrictions.ts';
import { Refusal } from '../refusal.ts';
import { isActedAs } from '../rooms/members.ts';
import { postRoomMessage } from '../rooms/roomChat.ts';
import { describeMessage } from '../social/messageText.ts';
import type { User } from '../store/accounts.ts';
import { readAiSettings } from './aiSettings.ts';

/** How many of the latest messages the model reads. */
const rememberedMessages = 20;

/** Bots of the room that may still write in it. */
function findWriters(context: ServerContext, roomId: string): Readonly<User>[] {
  const { now, store } = context;
  const { enabled, maxBotRepliesPerRoom } = readAiSettings(store);
  const members = enabled ? (store.rooms.get(roomId)?.members ?? []) : [];
  const bots = members.filter(({ isBot, userId }) => isBot && !isActedAs(context, userId));
  if (bots.length === 0) return [];
  const authors = store.roomMessages.find('room', roomId).map(({ userUuid }) => userUuid);
  return bots
    .filter(({ userId }) => authors.filter((author) => author === userId).length < maxBotRepliesPerRoom)
    .flatMap(({ userId }) => store.users.get(userId) ?? [])
    .filter((bot) => !chatBanRefusal(bot, now()));
}

/** What the model is told: staff's rules, who the bot is, and the latest messages. */
function describeChat({ now, store }: ServerContext, roomId: string, bot: Readonly<User>): ChatLine[] {
  const profile = {
    نام: bot.bot?.realName || bot.fullName,
    سن: ageOn(bot.birthDateShamsi, now()),
    جنسیت: bot.gender && (bot.gender === 'male' ? 'پسر' : 'دختر'),
    استان: bot.province,
    شهر: bot.city,
    بیو: bot.bio,
  };
  const known = Object.entries(profile).flatMap(([name, value]) => (value ? `${name}: ${value}` : []));
  const messages = store.roomMessages.find('room', roomId).slice(-rememberedMessages);
  return [
    {
      role: 'system',
      content: `${readAiSettings(store).systemPrompt}\nتو این بازیکن هستی. ${known.join('، ')}`,
    },
    ...messages.map(({ message, name, userUuid }): ChatLine => {
      const text = describeMessage(message);
      return userUuid === bot.id
        ? { role: 'assistant', content: text }
        : { role: 'user', content: `${name}: ${text}` };
    }),
  ];
}

/** One line without brackets: they would make a picture, a gift or an invitation of it. */
const plainText = (text: string) =>
  text.replace(/[[\]]/g, '').replace(/\s+/g, ' ').trim().slice(0, chatMessageMaxLength);

async function writeReply(context: ServerContext, roomId: string, bot: Readonly<User>) {
  const { outside, store } = context;
  const settings = readAiSettings(store);
  const ai = settings.apiKey ? outside.ai : aiStandIn;
  try {
    const text = plainText((await ai.reply(settings, describeChat(context, roomId, bot))).text);
    // The bot may have left meanwhile, or staff may have silenced it.
    const room = store.rooms.get(roomId);
    const writer = findWriters(context, roomId).find(({ id }) => id === bot.id);
    if (room && writer && text) postRoomMessage(context, room, writer, text);
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    console.error('[bots] no reply:', error.message);
  }
}

/** One of the room's bots answers a person's message after a moment; a newer message restarts the wait. */
export function answerInRoom(context: ServerContext, roomId: string) {
  const { alarms, now, random, store } = context;
  if (findWriters(context, roomId).length === 0) return;
  const { replyDelayMaxSeconds, replyDelayMinSeconds } = readAiSettings(store);
  const delay = replyDelayMinSeconds + random() * (replyDelayMaxSeconds - replyDelayMinSeconds);
  alarms.set(`chat-reply:${roomId}`, now() + delay * 1000, async () => {
    const writers = findWriters(context, roomId);
    const bot = writers[Math.floor(random() * writers.length)];
    if (bot) await writeReply(context, roomId, bot);
  });
}
