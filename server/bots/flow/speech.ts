import { persianGameName } from '#rules/gameLabels.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { ServerContext } from '../../context.ts';
import { ageOn } from '../../players/persianDate.ts';
import { chatBanRefusal } from '../../players/restrictions.ts';
import { Refusal } from '../../refusal.ts';
import { postRoomMessage } from '../../rooms/roomChat.ts';
import { readMessageText } from '../../social/messageText.ts';
import { readAiSettings } from '../aiSettings.ts';
import type { HeardMessage } from './memory.ts';
import type { Place } from './place.ts';

/** Bracketed texts are pictures, gifts and invitations in the chat: a name must not become one. */
export const withoutBrackets = (text: string) => text.replace(/[[\]]/g, '');

/** The bot is not banned from the chat and has not yet written as much as staff allow a bot during one visit to the room. */
export function mayWrite({ now, store }: ServerContext, { bot, member, room }: Place): boolean {
  const most = readAiSettings(store).maxBotRepliesPerRoom;
  const written = store.roomMessages
    .find('room', room.id)
    .filter(({ createdAt, userUuid }) => userUuid === bot.id && createdAt >= member.joinedAt);
  return written.length < most && !chatBanRefusal(bot, now());
}

export function say(context: ServerContext, place: Place, text: string) {
  if (text.trim() === '' || !mayWrite(context, place)) return;
  try {
    postRoomMessage(context, place.room, place.bot, readMessageText(text));
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    console.error('[bots] message not sent:', error.message);
  }
}

const genders = { male: 'پسر', female: 'دختر' };

const placeholder = /\/(?:name|age|province|city|gender|bio)-user|\{(?:sender|owner|game)\}/g;

/** Fills in what stands for the bot's profile, the sender, the room's owner and the game. */
export function fillIn(
  { now, store }: ServerContext,
  { bot, room }: Place,
  heard: HeardMessage | null,
  text: string,
) {
  const nameOf = (userId: UserId | undefined) => store.users.get(userId ?? '')?.fullName;
  const game = store.games.get(room.gameId);
  const values: Record<string, string | null | undefined> = {
    '/name-user': bot.bot?.realName || bot.fullName,
    '/age-user': ageOn(bot.birthDateShamsi, now())?.toLocaleString('fa'),
    '/province-user': bot.province,
    '/city-user': bot.city,
    '/gender-user': bot.gender && genders[bot.gender],
    '/bio-user': bot.bio,
    '{sender}': nameOf(heard?.message.userUuid),
    '{owner}': nameOf(room.ownerId),
    '{game}': game && persianGameName(game),
  };
  return text.replace(placeholder, (name) => withoutBrackets(values[name] ?? ''));
}
