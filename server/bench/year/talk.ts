/*
 * Makes what people write to each other and to support, along with friend requests and reports.
 * Private letters all go through `send`, which stores them at once, whereas friendships are also
 * kept on the players, in `friends` and `asked`, because later steps choose partners from them.
 * Whether a letter has been seen depends on how close it is to the end of the year and on who
 * reads it. `askSupport` also carries `year.waiting` from one call to the next.
 */
import { randomUUID } from 'node:crypto';
import { welcomeMessage } from '../../social/support.ts';
import { iso, reportReasons, supportQuestion, texts } from '../crowdWords.ts';
import { type Account, addPlayer, type Player } from './people.ts';
import { choose, dayMs, hourMs, type Year } from './year.ts';

/**
 * The smaller id comes first, so a pair has the same key whoever asked whom.
 */
const pairKey = (one: Account, other: Account) =>
  one.id < other.id ? `${one.id}:${other.id}` : `${other.id}:${one.id}`;

export function readableText(year: Year): string {
  const text = choose(year, texts);
  return year.random() < 0.3 ? `${text} ${choose(year, texts)}` : text;
}

interface Letter {
  from: Account;
  to: Account;
  message: string;
  isSeen: boolean;
  agentName?: string | null;
  /** Staff have read the conversation. */
  adminSeen?: boolean;
}

function send({ rows }: Year, time: number, letter: Letter) {
  // A missing `agentName` is stored as null, while `adminSeen` is left out of the record unless it
  // is true.
  const { adminSeen, agentName = null, from, isSeen, message, to } = letter;
  rows.put('directMessages', {
    id: randomUUID(),
    senderId: from.id,
    receiverId: to.id,
    message,
    isSeen,
    createdAt: iso(time),
    agentName,
    ...(adminSeen && { adminSeen }),
  });
}

function write(year: Year, time: number, author: Player, reader: Player) {
  const { end, pictures, random } = year;
  const [from, to] = [author.account, reader.account];
  // The sum is the same in both directions, so staff have read either both sides of a conversation
  // or neither: user ids 13 and 27 give 40, which 20 divides. Letters of the last week stay unread
  // by staff.
  const adminSeen = time < end - 7 * dayMs && (Number(from.userId) + Number(to.userId)) % 20 === 0;
  send(year, time, {
    from,
    to,
    message: random() < 0.002 ? `[CHAT_IMAGE:${pictures.save(from.id, 'chat', time)}]` : readableText(year),
    isSeen: reader.isRegular && time < reader.readUntil,
    adminSeen,
  });
}

type Answer = 'pending' | 'accepted' | 'rejected' | 'cancelled';

export function ask({ rows }: Year, time: number, sender: Player, receiver: Player, status: Answer) {
  const [senderId, receiverId] = [sender.account.id, receiver.account.id];
  const askedAt = iso(time - 5000);
  // Both sides remember the request whatever its answer, so `findStranger` offers neither of them
  // to the other again.
  sender.asked.add(receiver);
  receiver.asked.add(sender);
  rows.put('friendRequests', {
    id: randomUUID(),
    senderId,
    receiverId,
    status,
    createdAt: askedAt,
    ...(status === 'rejected' && { rejectedAt: iso(time) }),
  });
  if (status !== 'accepted') return;
  // Friends are appended in the order in which they were made; `partnerOf` relies on this to
  // prefer the oldest.
  sender.friends.push(receiver);
  receiver.friends.push(sender);
  const id = pairKey(sender.account, receiver.account);
  rows.put('friendships', { id, userIds: [senderId, receiverId], createdAt: iso(time) });
}

/** Somebody whom the player has not asked yet. */
function findStranger(year: Year, player: Player): Player | undefined {
  // Only five draws are made, so the search may fail although strangers remain. Callers must cope
  // with undefined.
  const candidates = Array.from({ length: 5 }, () => choose(year, year.regulars));
  return candidates.find((other) => other !== player && !player.asked.has(other));
}

export function askForFriendship(year: Year, time: number) {
  const sender = choose(year, year.regulars);
  const receiver = findStranger(year, sender);
  const answers = [
    'accepted',
    'accepted',
    'accepted',
    'rejected',
    'cancelled',
    'pending',
    'pending',
  ] as const;
  if (receiver) ask(year, time, sender, receiver, choose(year, answers));
}

/** Mostly one of the oldest friends, seldom one who no longer comes. Who has nobody left finds a new one. */
function partnerOf(year: Year, time: number, author: Player): Player | undefined {
  const { friends } = author;
  const present = year.random() < 0.02 ? friends : friends.filter(({ isRegular }) => isRegular);
  // Squaring pulls the draw towards the start of the list: with 20 friends, a draw of 0.5 gives
  // index 5 instead of 10.
  if (present.length > 0) return present[Math.floor(present.length * year.random() ** 2)];
  const stranger = findStranger(year, author);
  // The friendship has to exist before the caller writes the first letter.
  if (stranger) ask(year, time, author, stranger, 'accepted');
  return stranger;
}

export function writeToFriend(year: Year, time: number) {
  const author = choose(year, year.regulars);
  const reader = partnerOf(year, time, author);
  if (reader) write(year, time, author, reader);
}

/** A conversation that grows every day. */
export function writeToBestFriend(year: Year, time: number) {
  // The fixed places 2 and 3 make the same two people write again and again, as long as they stay
  // in `regulars`.
  const [, , player, friend] = year.regulars;
  if (!player || !friend) return;
  if (year.random() < 0.5) write(year, time, player, friend);
  else write(year, time, friend, player);
}

/** Whether he has opened his conversation with support, in which the welcome waits. */
const readsSupport = ({ userId }: Account) => Number(userId) % 5 < 3;

/** Every hundredth new player is a friend of the same old one. */
export function register(year: Year, time: number, given?: object): Player {
  const player = addPlayer(year, time, given);
  const { account } = player;
  send(year, time, {
    from: year.support,
    to: account,
    message: welcomeMessage,
    isSeen: readsSupport(account),
  });
  const popular = year.regulars[2];
  if (popular && year.registered % 100 === 0) ask(year, time, player, popular, 'accepted');
  return player;
}

/** Staff first answer the question before this one, if they are still there. */
export function askSupport(year: Year, time: number) {
  const { end, regulars, support, waiting } = year;
  const player = choose(year, regulars);
  if (!readsSupport(player.account)) return;
  // Questions from the last six hours stay unseen, and no answers are sent in that time.
  const isAnswered = time < end - 6 * hourMs;
  if (waiting && isAnswered) {
    const message = 'درست شد؛ لطفاً دوباره نگاه کنید.';
    const { account, isRegular } = waiting;
    send(year, time, { from: support, to: account, message, isSeen: isRegular, agentName: 'مدیر' });
  }
  // One second later than the answer above, so that the order is clear even when the same player
  // asks twice in a row.
  send(year, time + 1000, {
    from: player.account,
    to: support,
    message: supportQuestion,
    isSeen: isAnswered,
  });
  year.waiting = player;
}

export function report(year: Year, time: number) {
  const reporter = choose(year, year.regulars).account.id;
  const reported = choose(year, year.regulars).account.id;
  if (reporter === reported) return;
  // The id is made of both people, so a repeated report replaces the earlier one.
  year.rows.put('reports', {
    id: `${reporter}:${reported}`,
    reporterId: reporter,
    reportedId: reported,
    reason: choose(year, reportReasons),
    createdAt: iso(time),
  });
}
