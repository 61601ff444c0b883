import { profileTokens } from '#rules/bot-flow/vocabulary.ts';
import { chatMessageMaxLength } from '#rules/sharedRules.ts';
import type { ServerContext } from '../../context.ts';
import type { ChatLine } from '../../outside/aiGateway.ts';
import { aiStandIn } from '../../outside/aiStandIn.ts';
import { Refusal } from '../../refusal.ts';
import { describeMessage } from '../../social/messageText.ts';
import { readAiSettings } from '../aiSettings.ts';
import { readGraph } from './document.ts';
import { isKind } from './graph.ts';
import type { HeardMessage } from './memory.ts';
import { findPlace, type Place } from './place.ts';
import { fillIn, mayWrite, say, withoutBrackets } from './speech.ts';

/** How many of the latest messages the model reads. */
const rememberedMessages = 20;

/** Who the bot is, without the fields of its profile that are empty. */
function describeBot(context: ServerContext, place: Place): string {
  const known = profileTokens.flatMap(({ label, token }) => {
    const value = fillIn(context, place, null, token);
    return value ? `${label}: ${value}` : [];
  });
  return `تو این بازیکن هستی. ${known.join('، ')}`;
}

/** What staff have written down for the model about this game and the lobby or the match. */
function knowledgeFor({ store }: ServerContext, { matchId, slug }: Place['room']): string[] {
  const { flow } = readGraph(store);
  const scope = matchId ? 'game' : 'lobby';
  return flow.nodes
    .filter(isKind('info.ai'))
    .filter(({ data }) => data.scope === 'all' || data.scope === scope)
    .filter(({ data }) => data.gameSlugs.length === 0 || data.gameSlugs.includes(slug))
    .map(({ data }) => data.text);
}

/** What the model is told: staff's rules, who the bot is, and the latest messages. */
function describeChat(
  context: ServerContext,
  place: Place,
  heard: HeardMessage | null,
  guidance: string,
): ChatLine[] {
  const { store } = context;
  const texts = [...knowledgeFor(context, place.room), guidance]
    .map((text) => fillIn(context, place, heard, text))
    .filter((text) => text.trim() !== '');
  const rules = [readAiSettings(store).systemPrompt, describeBot(context, place), ...texts];
  const messages = store.roomMessages.find('room', place.room.id).slice(-rememberedMessages);
  return [
    { role: 'system', content: rules.join('\n') },
    ...messages.map(({ message, name, userUuid }): ChatLine => {
      const text = describeMessage(message);
      return userUuid === place.bot.id
        ? { role: 'assistant', content: text }
        : { role: 'user', content: `${name}: ${text}` };
    }),
  ];
}

const toLine = (text: string) =>
  withoutBrackets(text).replace(/\s+/g, ' ').trim().slice(0, chatMessageMaxLength);

/** The model writes what the bot says; nothing is said when it is switched off or fails. */
export async function sayByModel(
  context: ServerContext,
  place: Place,
  heard: HeardMessage | null,
  guidance = '',
) {
  const { outside, store } = context;
  const settings = readAiSettings(store);
  if (!settings.enabled || !mayWrite(context, place)) return;
  const ai = settings.apiKey ? outside.ai : aiStandIn;
  try {
    const { text } = await ai.reply(settings, describeChat(context, place, heard, guidance));
    // The bot may have left meanwhile.
    const after = findPlace(context, place.room.id, place.member.id);
    if (after) say(context, after, toLine(text));
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    console.error('[bots] no reply:', error.message);
  }
}
