import { getMessageBody } from '#rules/chatMarkup.ts';
import type { ServerContext } from '../context.ts';
import { isWritten, repliedIdOf } from '../social/messageText.ts';
import type { Room, RoomMember } from '../store/rooms.ts';
import type { StoredRoomMessage } from '../store/social.ts';
import { readAiSettings } from './aiSettings.ts';
import { sayByModel } from './flow/aiReply.ts';
import { runCommand } from './flow/commands.ts';
import { namesOf } from './flow/conditions.ts';
import type { HeardMessage, RoomMemory } from './flow/memory.ts';
import { findAddressee, findPlace } from './flow/place.ts';
import { followMessage } from './flow/reactions.ts';
import { isGreeting, isInsult, isReadyCall, saysName } from './flow/words.ts';

/**
 * The bot that a message is for: the author of the message that it replies to, a bot that it names, or else the one
 * with whom the conversation is.
 */
function chooseAddressee(context: ServerContext, room: Readonly<Room>, { message, text }: HeardMessage) {
  const { store } = context;
  const bots = room.members.filter(({ isBot }) => isBot);
  const repliedAuthor = store.roomMessages.get(repliedIdOf(message.message) ?? '')?.userUuid;
  const isNamed = ({ userId }: RoomMember) => {
    const bot = store.users.get(userId);
    return bot !== undefined && saysName(text, namesOf(bot));
  };
  return (
    bots.find(({ userId }) => userId === repliedAuthor) ?? bots.find(isNamed) ?? findAddressee(context, room)
  );
}

/** Once they have greeted each other, a person's next greeting gets no answer. */
function isGreetedAgain(
  { greeted }: RoomMemory,
  { message, text }: HeardMessage,
  isAddressed: boolean,
): boolean {
  if (!isGreeting(text)) return false;
  const isAgain = greeted.has(message.userUuid);
  if (isAddressed) greeted.add(message.userUuid);
  return isAgain;
}

/** The bot reacts to what it has heard: by the document that staff have drawn, else by the model. */
async function answer(context: ServerContext, roomId: string, memory: RoomMemory) {
  const messages = memory.unanswered;
  memory.unanswered = [];
  let unmatched: HeardMessage | null = null;
  for (const { heard, isAddressed } of messages) {
    const place = findPlace(context, roomId, memory.memberId);
    if (!place) return;
    if (isGreetedAgain(memory, heard, isAddressed)) continue;
    const isCalled = !place.member.isReady && !place.room.matchId && isReadyCall(heard.text);
    if (await followMessage(context, place, heard, isAddressed || isCalled)) continue;
    if (isCalled) await runCommand(context, 'ready', place, heard);
    else if (isAddressed && !memory.isStopped) unmatched = heard;
  }
  const place = findPlace(context, roomId, memory.memberId);
  if (unmatched && place) await sayByModel(context, place, unmatched);
}

/** Each bot of the room reacts to a person's message after a moment; what is written until then, it reads together. */
export function answerInRoom(context: ServerContext, message: Readonly<StoredRoomMessage>) {
  const { alarms, botMemory, now, random, store } = context;
  const room = store.rooms.get(message.roomId);
  const bots = room?.members.filter(({ isBot }) => isBot) ?? [];
  if (!room || bots.length === 0 || !isWritten(message.message)) return;
  const text = getMessageBody(message.message);
  const heard: HeardMessage = { message, text, isInsult: isInsult(text), comparisons: new Map() };
  const addressee = chooseAddressee(context, room, heard);
  if (addressee) botMemory.addressees.set(room.id, addressee.id);
  const { replyDelayMaxSeconds, replyDelayMinSeconds } = readAiSettings(store);
  for (const { id } of bots) {
    const memory = botMemory.memoryOf(id);
    memory.unanswered.push({ heard, isAddressed: id === addressee?.id });
    if (memory.unanswered.length > 1) continue;
    const delay = replyDelayMinSeconds + random() * (replyDelayMaxSeconds - replyDelayMinSeconds);
    alarms.set(`bot-answer:${id}`, now() + delay * 1000, () => answer(context, room.id, memory));
  }
}
