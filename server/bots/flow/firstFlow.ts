/*
 * Builds the document that bots follow as long as none is saved, once, when the module loads. The
 * main board is drawn by hand, each function keeping to its own rows; the boards "game" and "talk"
 * are laid out from the list of topics. The functions refer to nodes by id alone, so an id must be
 * spelled alike wherever it is added, linked or branched to. In the end the nodes and edges of all
 * three boards are joined into one list each.
 */
import type { BotFlow } from '#rules/records/botFlow.ts';
import { type Board, createBoard } from './boardDrawing.ts';
import { firstTopics, type Topic } from './firstTalk.ts';

/** A bot comes in, gets ready and starts a conversation. Later it speaks up twice when nobody says a word. */
function drawEntry({ add, branch, choose, link }: Board) {
  add('join', 'trigger.join', [0, 0]);
  add('join_wait', 'action.wait', [1, 0], { seconds: 2 });
  add('join_ready', 'action.command', [2, 0], { command: 'ready' });
  add('join_people', 'control.if', [3, 0], { condition: 'humanCount>=n', params: { n: 1 } });
  add('join_nobody', 'action.wait', [3, 2], { seconds: 10 });
  link('join', 'join_wait', 'join_ready', 'join_people');
  branch('join_people', 'no', 'join_nobody');
  // Leads back to the question, so a bot in a room without people looks again every 10 seconds.
  link('join_nobody', 'join_people');

  const welcomes = ['یه دست بزنیم؟ 🎮', 'آماده‌ام، هر وقت خواستی 💪', 'خب، ببینیم امروز کی می‌بره 😄'];
  const entries = choose('join_talk', [4, 0], welcomes, true);
  branch('join_people', 'yes', 'join_talk');

  add('quiet_wait', 'action.wait', [0, 5], { seconds: 45 });
  // Whichever welcome was picked, the way goes on to the same wait.
  for (const entry of entries) link(entry, 'quiet_wait');
  add('quiet_match', 'control.if', [1, 5], { condition: 'inMatch' });
  // The 40 seconds are shorter than the wait of 45, so a message written in the first moments
  // after the welcome does not keep the bot from speaking up. A later one does, and as the output
  // "no" has no edge, the way ends there.
  add('quiet', 'control.if', [2, 5], { condition: 'noMessageSince', params: { seconds: 40 } });
  link('quiet_wait', 'quiet_match');
  // During a match the bot keeps waiting, in rounds of 45 seconds, until it is over.
  branch('quiet_match', 'yes', 'quiet_wait');
  branch('quiet_match', 'no', 'quiet');
  branch('quiet', 'yes', 'quiet_talk');
  const questions = ['هستی؟ 🙂', 'منتظر کسی هستی؟', 'چه ساکت 😄 چطوری؟'];
  const asked = choose('quiet_talk', [3, 5], questions, true);

  add('later_wait', 'action.wait', [0, 9], { seconds: 150 });
  for (const question of asked) link(question, 'later_wait');
  add('later_match', 'control.if', [1, 9], { condition: 'inMatch' });
  add('later', 'control.if', [2, 9], { condition: 'noMessageSince', params: { seconds: 140 } });
  link('later_wait', 'later_match');
  // Unlike quiet_match, this has no edge for "yes": a match at this moment ends the way for good.
  branch('later_match', 'no', 'later');
  branch('later', 'yes', 'later_talk');
  // Nothing follows these texts, which is why the bot falls silent after the second attempt.
  choose('later_talk', [3, 9], ['من همین‌جام، عجله‌ای نیست ☕', 'هر وقت خواستی بزنیم، بگو 🎮'], true);
}

/**
 * Laid over the defaults of the triggers for readiness and start, which may fire more than once in
 * a chat.
 */
const lobbyOnly = { onlyInLobby: true, onlyInGame: false, replyOncePerChat: false };

function drawReadiness({ add, branch, choose, link }: Board) {
  const patterns = ['آماده', 'حاضری', 'ready'];
  add('ready', 'trigger.message', [0, 12], { ...lobbyOnly, patterns });
  // Within other words, as in "بردی", it means something else.
  const calls = ['ردی', 'ردی هستی', 'ردی بده', 'ردی بدید', 'ردی کن', 'ردی شو'];
  // Has to be the whole message, though marks at the end do not count: "ردی؟" fires it, "چند بار
  // بردی؟" does not.
  add('ready_exact', 'trigger.message', [0, 14], { ...lobbyOnly, match: 'exact', patterns: calls });
  link('ready_exact', 'ready_if');
  add('ready_if', 'control.if', [1, 12], { condition: 'me.isReady' });
  add('ready_now', 'action.command', [2, 13], { command: 'ready' });
  link('ready', 'ready_if');
  branch('ready_if', 'yes', 'ready_talk');
  branch('ready_if', 'no', 'ready_now');
  choose('ready_talk', [3, 12], ['آماده‌ام 💪', 'من که آماده‌ام 😄', 'آماده، بزن بریم 🎮'], true);
  // After getting ready the bot gives the same answers as one that was ready before, so both
  // outputs end in a reply.
  link('ready_now', 'ready_talk');
}

function drawStart({ add, branch, choose, link }: Board) {
  const patterns = ['شروع', 'استارت', 'بزن بریم', 'start'];
  add('start', 'trigger.message', [0, 17], { ...lobbyOnly, patterns });
  add('start_mine', 'control.if', [1, 17], { condition: 'me.isOwner' });
  // Reached only when the bot owns the room, so the owner whose mark this condition ignores is the
  // bot itself.
  add('start_people', 'control.if', [2, 17], { condition: 'allHumansReady' });
  add('start_say', 'action.say', [3, 17], { text: 'بریم که رفتیم 🚀' });
  // Leaves a second between the announcement and the start.
  add('start_wait', 'action.wait', [4, 17], { seconds: 1 });
  add('start_now', 'action.command', [5, 17], { command: 'start' });
  add('start_first', 'action.say', [3, 18], { text: 'تو آماده بزن، شروع می‌کنم 🙂', onlyWhenTarget: true });
  // A bot that does not own the room can only get ready. The command changes nothing if it is
  // ready already, so no question has to come first.
  add('start_ready', 'action.command', [2, 19], { command: 'ready' });
  // Decides whom the answer points to: an owner who asks is told to start, and anyone else is
  // referred to the owner.
  add('start_yours', 'control.if', [3, 19], { condition: 'senderIsOwner' });
  add('start_owner', 'action.say', [4, 21], { text: 'شروعش با {owner} 🙂', onlyWhenTarget: true });
  link('start', 'start_mine');
  branch('start_mine', 'yes', 'start_people');
  branch('start_people', 'yes', 'start_say');
  branch('start_people', 'no', 'start_first');
  link('start_say', 'start_wait', 'start_now');
  branch('start_mine', 'no', 'start_ready');
  link('start_ready', 'start_yours');
  branch('start_yours', 'yes', 'start_talk');
  branch('start_yours', 'no', 'start_owner');
  choose('start_talk', [4, 19], ['من آماده‌ام، شروع با توئه 😉', 'بزن شروع رو 🎮'], true);
}

function drawInsult({ add, branch, choose, link }: Board) {
  add('insult', 'trigger.insult', [0, 23]);
  add('insult_silence', 'action.command', [2, 26], { command: 'none' });
  link('insult', 'insult_talk');
  choose('insult_talk', [1, 23], ['با هم مهربون باشیم 🙂', 'بازیه دیگه، حرص نخور 😄', 'دلت میاد؟ 🥲'], true);
  // Adds a command that does nothing to the three texts of the random output, so that an insult
  // may also go unanswered.
  branch('insult_talk', 'random', 'insult_silence');
}

/** The cards of triggers with many patterns are high. */
const triggerRows = 3;

/** Returns the number of rows that the topic takes. */
function drawTopic({ add, branch, choose, link }: Board, topic: Topic, x: number, y: number): number {
  const { command, contains, exact, forAll, id, maySilence, place, says } = topic;
  // A topic without one of the two pattern lists gets no trigger for it. If only "exact" is given,
  // its trigger moves up to the first row.
  const triggers = [
    { name: id, match: 'contains' as const, patterns: contains },
    { name: `${id}_exact`, match: 'exact' as const, patterns: exact },
  ].filter(({ patterns }) => patterns !== undefined);
  // A command runs before the bot speaks and moves the texts one column to the right.
  const steps = command ? [`${id}_command`, `${id}_talk`] : [`${id}_talk`];
  for (const [index, { match, name, patterns }] of triggers.entries()) {
    add(name, 'trigger.message', [x, y + index * triggerRows], {
      patterns,
      match,
      onlyWhenAddressed: !forAll,
      replyOncePerChat: false,
      onlyInLobby: place !== 'match',
      onlyInGame: place !== 'lobby',
    });
    // Both triggers lead to the same first step.
    link(name, steps[0] ?? '');
  }
  if (command) add(`${id}_command`, 'action.command', [x + 1, y], { command });
  link(...steps);
  choose(`${id}_talk`, [x + steps.length, y], says);
  const rows = says.length + (maySilence ? 1 : 0);
  if (maySilence) {
    // Takes the cell right below the last text.
    add(`${id}_silence`, 'action.command', [x + steps.length + 1, y + says.length], { command: 'none' });
    branch(`${id}_talk`, 'random', `${id}_silence`);
  }
  // The higher of the two columns counts, plus one empty row. Two texts beside two triggers give
  // max(2, 6) + 1 = 7; four texts with silence beside one trigger give max(5, 3) + 1 = 6.
  return Math.max(rows, triggers.length * triggerRows) + 1;
}

/** Topics side by side, each new one where the most space is left. */
function drawTopics(boardId: Topic['board'], sides: number): Board {
  const board = createBoard(boardId);
  // The first free row of each side.
  const rows = Array.from({ length: sides }, () => 0);
  for (const topic of firstTopics.filter((topic) => topic.board === boardId)) {
    const y = Math.min(...rows);
    // When several sides are equally short, the leftmost one is taken.
    const side = rows.indexOf(y);
    // Four columns are the widest a topic gets: trigger, command, random choice and texts.
    rows[side] = y + drawTopic(board, topic, side * 4, y);
  }
  return board;
}

function drawMain(): Board {
  const board = createBoard('main');
  for (const draw of [drawEntry, drawReadiness, drawStart, drawInsult]) draw(board);
  return board;
}

const knowledge = 'در اتاق بازی {game} هستی. کوتاه، دوستانه و مودب بنویس. شماره و نشانی نده و نخواه.';

function drawFirstFlow(): BotFlow {
  const main = drawMain();
  // No edge leads to or from this node.
  main.add('knowledge', 'info.ai', [3, 24], { text: knowledge });
  // The names given here have to equal the board ids below, and a topic of any other board would
  // be left out.
  const boards = [main, drawTopics('game', 2), drawTopics('talk', 3)];
  return {
    version: 1,
    boards: [
      { id: 'main', name: 'بورد اصلی' },
      { id: 'game', name: 'حرف بازی' },
      { id: 'talk', name: 'گپ دوستانه' },
    ],
    nodes: boards.flatMap(({ nodes }) => nodes),
    edges: boards.flatMap(({ edges }) => edges),
    settings: { enabled: true, disableLegacyProactive: false },
  };
}

/** How bots behave until staff save a document of their own. */
export const firstFlow = drawFirstFlow();
