/*
 * Keeps friendships and the requests that lead to them, and builds the lists a user sees of both.
 * A request waits as pending until one side answers it, and acceptance stores a friendship under
 * the pair key, which is also the id of the pair's message thread. Support has no part in this: it
 * is added to the list of friends on reading and hidden by a flag on the user. Changes go to the
 * store first, then the users concerned are told by events that carry no data.
 */
import { randomUUID } from 'node:crypto';
import type { UserId } from '#rules/records/ids.ts';
import type { FriendRecord, NotificationRecord, SentFriendRequest } from '#rules/records/social.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import type { ServerContext } from '../context.ts';
import { isSupport, partnerRecord, personRecord } from '../players/account.ts';
import { Refusal } from '../refusal.ts';
import type { User } from '../store/accounts.ts';
import { type FriendRequest, pairKey, requestList, type Thread, unseenBy } from '../store/social.ts';
import type { Store } from '../store.ts';
import { eraseLatest } from './eraseMessages.ts';
import { publicMessage } from './publicMessage.ts';
import { supportAccount } from './support.ts';

/**
 * Limits the sent and the received requests separately; friends are not limited.
 */
const listLength = 50;
/** After a rejection the same player cannot ask again for so long. */
const rejectionLastsMs = 86_400_000;
/**
 * Not stored with the request, but added when notifications are listed.
 */
const requestMessage = 'برای شما درخواست دوستی فرستاد';

/** Without the support account, which is in nearly every list of friends. */
export const friendIdsOf = (store: Store, userId: UserId): UserId[] =>
  store.friendships.find('user', userId).flatMap(({ userIds }) => userIds.filter((id) => id !== userId));

/**
 * Relies on `pairKey` giving the same key whichever user comes first. `requestFriendship` tests
 * for support separately.
 */
export const areFriends = ({ store }: ServerContext, one: UserId, other: UserId) =>
  store.friendships.get(pairKey(one, other)) !== undefined;

/**
 * `createdAt` is the start of the friendship or, for support, of the user's own account. Without a
 * thread nothing is unread and there is no last message.
 */
function friendRecord(
  context: ServerContext,
  me: UserId,
  friend: Readonly<User>,
  createdAt: string,
  thread?: Thread,
): FriendRecord {
  return {
    unreadCount: thread ? unseenBy(thread, me) : 0,
    lastMessage: thread ? publicMessage(thread.last) : null,
    createdAt,
    ...partnerRecord(context, friend),
  };
}

/**
 * A friend without messages is placed by the start of the friendship, so a new one appears near
 * the top.
 */
const activityOf = ({ createdAt, lastMessage }: FriendRecord) => lastMessage?.createdAt ?? createdAt;

/** Latest activity first. Support is in every list unless the user has removed it. */
export function listFriends(context: ServerContext, user: Readonly<User>): FriendRecord[] {
  const { store } = context;
  // Fetched once for the whole list. A thread and its friendship share the pair key as id, so each
  // friend's thread is found by the friendship's id.
  const threads = new Map(store.threads.find('user', user.id).map((thread) => [thread.id, thread]));
  const friends = store.friendships.find('user', user.id).flatMap(({ createdAt, id, userIds }) => {
    const friend = store.users.get(userIds[0] === user.id ? userIds[1] : userIds[0]);
    // A friendship whose other account no longer exists is left out of the list.
    return friend ? friendRecord(context, user.id, friend, createdAt, threads.get(id)) : [];
  });
  if (!user.hidesSupport && !isSupport(user)) {
    const support = supportAccount(context);
    const thread = threads.get(pairKey(user.id, support.id));
    friends.push(friendRecord(context, user.id, support, user.createdAt, thread));
  }
  return friends.sort((a, b) => (activityOf(a) < activityOf(b) ? 1 : -1));
}

export async function endFriendship(context: ServerContext, user: Readonly<User>, friendId: UserId) {
  const { store, tellUser } = context;
  if (friendId === user.id) throw new Refusal('You cannot remove yourself as a friend');
  const friend = store.users.get(friendId);
  if (friend && isSupport(friend)) {
    // Only hides support: the messages stay, and an answer from support clears the flag. The whole
    // record is written back, so `user` must be the current one.
    store.users.put({ ...user, hidesSupport: true });
    return tellUser(user.id, socketEvents.socialFriendsUpdated, {});
  }
  // Needs no account on the other side, so a friendship with a user who is gone can still be
  // ended.
  const friendship = store.friendships.get(pairKey(user.id, friendId));
  if (!friendship) throw new Refusal('Friend not found', 404);
  // The messages go first: if the server is killed in between, the friendship can be ended again.
  while (store.threads.get(friendship.id)) await eraseLatest(context, friendship.id);
  // Reached once the thread is gone, which takes one round per 20 messages: 45 need three. Nothing
  // is awaited between the last look at the thread and this deletion, so no message can slip in
  // between.
  store.friendships.delete(friendship.id);
  for (const id of friendship.userIds) tellUser(id, socketEvents.socialFriendsUpdated, {});
}

export function requestFriendship(context: ServerContext, sender: Readonly<User>, receiver: Readonly<User>) {
  const { now, store, tellUser } = context;
  if (receiver.id === sender.id) throw new Refusal('You cannot send a friend request to yourself');
  if (isSupport(receiver) || areFriends(context, sender.id, receiver.id)) {
    throw new Refusal('این کاربر از قبل دوست شماست.', 409);
  }
  // Holds the requests in both directions, while `earlier` keeps those of the sender. An open
  // request from either side blocks a new one, but a rejection blocks only the player who was
  // rejected: the one who rejected may ask at once.
  const requests = store.friendRequests.find('pair', pairKey(sender.id, receiver.id));
  const isOpen = ({ status }: FriendRequest) => status === 'pending';
  const earlier = requests.filter(({ senderId }) => senderId === sender.id);
  if (earlier.some(isOpen)) throw new Refusal('A friend request is already pending for this user', 409);
  if (requests.some(isOpen)) {
    throw new Refusal('This user has already sent you a friend request', 409);
  }
  // Requests that were accepted or cancelled have no `rejectedAt` and do not block. After a
  // rejection at noon, a request is refused until noon the next day and allowed from that moment.
  const isRejected = ({ rejectedAt }: FriendRequest) =>
    rejectedAt !== undefined && now() - Date.parse(rejectedAt) < rejectionLastsMs;
  if (earlier.some(isRejected)) {
    throw new Refusal(
      'این کاربر درخواست دوستی شما را رد کرده است. یک روز پس از آن می‌توانید دوباره درخواست بفرستید.',
      409,
    );
  }
  // None of the sender's earlier requests is pending by now. They are replaced in one change, so a
  // failure cannot lose the old ones without storing the new one.
  store.change(() => {
    for (const { id } of earlier) store.friendRequests.delete(id);
    store.friendRequests.put({
      id: randomUUID(),
      senderId: sender.id,
      receiverId: receiver.id,
      status: 'pending',
      createdAt: new Date(now()).toISOString(),
    });
  });
  tellUser(receiver.id, socketEvents.socialNotificationsUpdated, {});
  tellUser(sender.id, socketEvents.socialSentRequestsUpdated, {});
}

/**
 * Tells which side of the request may give each answer, and the refusal for anyone else. The keys
 * are also stored as the new status.
 */
const answers = {
  accepted: ['receiverId', 'You cannot accept this friend request'],
  rejected: ['receiverId', 'You cannot reject this friend request'],
  cancelled: ['senderId', 'You cannot cancel this friend request'],
} as const;

/** `userId` accepts or rejects a received request, or withdraws his own. */
export function answerRequest(
  context: ServerContext,
  userId: UserId,
  requestId: string,
  answer: keyof typeof answers,
) {
  const { now, store, tellUser } = context;
  const [side, refusal] = answers[answer];
  const request = store.friendRequests.get(requestId);
  if (!request) throw new Refusal('Friend request not found', 404);
  if (request[side] !== userId) throw new Refusal(refusal, 403);
  // An answer is final. A second one, even the same, is refused here, so a friendship is not
  // created again with a later date.
  if (request.status !== 'pending') throw new Refusal('This friend request has already been handled', 409);
  const { receiverId, senderId } = request;
  const answeredAt = new Date(now()).toISOString();
  // One change for both records, so a request cannot end up accepted without its friendship.
  store.change(() => {
    store.friendRequests.put({
      ...request,
      status: answer,
      ...(answer === 'rejected' && { rejectedAt: answeredAt }),
    });
    // Leaves only the callback; the events below are still sent for every answer.
    if (answer !== 'accepted') return;
    store.friendships.put({
      id: pairKey(senderId, receiverId),
      userIds: [senderId, receiverId],
      createdAt: answeredAt,
    });
  });
  tellUser(receiverId, socketEvents.socialNotificationsUpdated, {});
  tellUser(senderId, socketEvents.socialSentRequestsUpdated, {});
  if (answer !== 'accepted') return;
  for (const id of [senderId, receiverId]) tellUser(id, socketEvents.socialFriendsUpdated, {});
}

/**
 * Leaves out both user ids and the time of a rejection.
 */
const publicRequest = ({ createdAt, id, status }: Readonly<FriendRequest>) => ({ id, status, createdAt });

/** The newest requests first. Answered ones leave their places to those that still wait for an answer. */
function findListed({ friendRequests }: Store, userId: UserId, side: 'sent' | 'received'): FriendRequest[] {
  const waiting = friendRequests.latest('list', requestList(userId, side, 'waiting'), listLength);
  // With 8 requests waiting, 42 places remain for answered ones; with 50 waiting, none do.
  const free = listLength - waiting.length;
  const answered = friendRequests.latest('list', requestList(userId, side, 'answered'), free);
  const timeOf = ({ createdAt }: FriendRequest) => Date.parse(createdAt);
  // `latest` gives the oldest first, and the sort keeps that order for equal times. Reversing
  // afterwards turns those round too, which sorting downwards would not do.
  return [...waiting, ...answered].sort((a, b) => timeOf(a) - timeOf(b)).reverse();
}

export const listNotifications = ({ store }: ServerContext, userId: UserId): NotificationRecord[] =>
  findListed(store, userId, 'received').flatMap((request) => {
    const actor = store.users.get(request.senderId);
    // A request whose sender no longer exists is skipped after the places were given out, so the
    // list can be shorter than the limit although more requests are stored.
    if (!actor) return [];
    const { createdAt, id } = request;
    const friendRequest = publicRequest(request);
    // A notification has no record of its own: it takes the id and time of its request, and that
    // id is the one `answerRequest` looks up.
    return [{ id, actor: personRecord(actor), message: requestMessage, createdAt, friendRequest }];
  });

export const listSentRequests = ({ store }: ServerContext, userId: UserId): SentFriendRequest[] =>
  findListed(store, userId, 'sent').flatMap((request) => {
    const receiver = store.users.get(request.receiverId);
    return receiver ? [{ request: publicRequest(request), receiver: personRecord(receiver) }] : [];
  });
