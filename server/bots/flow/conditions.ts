/*
 * Answers the yes-or-no questions that a document asks about the bot, its room and the message it
 * heard. isConditionMet looks the question up in a table and hands it the whole situation; most
 * answers come at once, but messageMatches may return a promise, so callers have to await the
 * result.
 */
import type { FlowCondition, FlowNodeData } from '#rules/records/botFlow.ts';
import type { ServerContext } from '../../context.ts';
import { isMatch } from './comparison.ts';
import type { HeardMessage } from './memory.ts';
import type { Place } from './place.ts';
import { saysName } from './words.ts';

interface Situation {
  context: ServerContext;
  place: Place;
  heard: HeardMessage | null;
  params: FlowNodeData['control.if']['params'];
}

export const namesOf = ({ bot, fullName }: Place['bot']) => [fullName, bot?.realName ?? ''];

const peopleIn = ({ room }: Place) => room.members.filter(({ isBot }) => !isBot);

/** When a person last wrote in the room, or else when the first one came; null without people. */
function quietSince({ context, place }: Situation): number | null {
  const people = peopleIn(place);
  // Takes the last message whose writer is not a bot. A writer without a user record counts as a
  // person.
  const written = context.store.roomMessages
    .find('room', place.room.id)
    .findLast(({ userUuid }) => !context.store.users.get(userUuid)?.bot);
  const times = [people[0]?.joinedAt, written?.createdAt].flatMap((time) => (time ? Date.parse(time) : []));
  return people.length > 0 ? Math.max(...times) : null;
}

const conditions: Record<FlowCondition, (situation: Situation) => boolean | Promise<boolean>> = {
  'me.isOwner': ({ place: { bot, room } }) => room.ownerId === bot.id,
  'me.isReady': ({ place: { member } }) => member.isReady,
  'me.isMale': ({ place: { bot } }) => bot.gender === 'male',
  // The owner is passed over here as well: a bot that is not ready, beside an owner without a mark
  // and ready others, meets this.
  onlyMeNotReady: ({ place: { member, room } }) =>
    !member.isReady &&
    room.members.every((other) => other === member || other.isReady || other.userId === room.ownerId),
  // The owner starts the match, so he needs no ready mark.
  allHumansReady: ({ place }) =>
    peopleIn(place).length > 0 &&
    peopleIn(place).every(({ isReady, userId }) => isReady || userId === place.room.ownerId),
  senderIsOwner: ({ heard, place }) => heard?.message.userUuid === place.room.ownerId,
  inMatch: ({ place }) => place.room.matchId !== null,
  'humanCount>=n': ({ params, place }) => peopleIn(place).length >= (params.n ?? 1),
  noMessageSince: (situation) => {
    const since = quietSince(situation);
    const { context, params } = situation;
    // With 40 seconds, a last message exactly 40,000 ms ago is enough. A room without people
    // counts as quiet.
    return since === null || context.now() - since >= (params.seconds ?? 30) * 1000;
  },
  insult: ({ heard }) => heard?.isInsult === true,
  mentionsMe: ({ heard, place }) => heard !== null && saysName(heard.text, namesOf(place.bot)),
  // Without a pattern the blank one stands in, which isMatch answers with false.
  messageMatches: ({ context, heard, params }) =>
    heard !== null && isMatch(context, heard, { match: 'contains', patterns: [params.pattern ?? ''] }),
};

export const isConditionMet = (condition: FlowCondition, situation: Situation) =>
  conditions[condition](situation);
