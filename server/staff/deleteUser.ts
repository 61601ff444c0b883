/*
 * Erases an account and what hangs on it: first the conversations, then the seat in a room, then
 * the records in one store change, and last the sessions, the notices to others and the picture
 * files. Whatever is still needed after the records are gone, such as the ids of friends, is read
 * beforehand. The permission check sits only in deleteUser; deleteAccount trusts its caller.
 */
import type { UserId } from '#rules/records/ids.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import type { ServerContext } from '../context.ts';
import { Refusal } from '../refusal.ts';
import { leaveRoom } from '../rooms/leave.ts';
import { eraseLatest } from '../social/eraseMessages.ts';
import { friendIdsOf } from '../social/friends.ts';
import type { User } from '../store/accounts.ts';
import type { Store } from '../store.ts';

/** Deletes what belongs to this account alone. Orders stay, for the accounts. */
function deleteRecords(store: Store, userId: UserId) {
  const { friendRequests, reports } = store;
  for (const { id } of store.friendships.find('user', userId)) store.friendships.delete(id);
  for (const { id } of friendRequests.find('sender', userId)) friendRequests.delete(id);
  for (const { id } of friendRequests.find('receiver', userId)) friendRequests.delete(id);
  for (const { id } of reports.find('reporter', userId)) reports.delete(id);
  for (const { id } of reports.find('reported', userId)) reports.delete(id);
  const own = [
    store.gameScores,
    store.ownedItems,
    store.itemSelections,
    store.pushSubscriptions,
    store.visitDays,
  ];
  for (const collection of own) for (const { id } of collection.find('user', userId)) collection.delete(id);
  const byUser = [
    store.matchResults,
    store.monthlyPoints,
    store.dailyStarts,
    store.absenceNotices,
    store.users,
  ];
  // These collections have the user's id as their own key, so they need no search. The account
  // itself goes last.
  for (const collection of byUser) collection.delete(userId);
}

/** Removes a player or bot with friendships and conversations; a running match goes on or ends as if he had left. */
export async function deleteAccount(context: ServerContext, { id }: Readonly<User>) {
  const { sessions, store, tellUser, uploads } = context;
  // The messages go first: if the server is killed in between, the account can be deleted again.
  for (let thread = store.threads.last('user', id); thread; thread = store.threads.last('user', id)) {
    // The thread is looked up anew after each call, so the loop ends once the user has none left,
    // and a thread that appears during the wait is caught too.
    await eraseLatest(context, thread.id);
  }
  const room = store.rooms.first('member', id);
  if (room) leaveRoom(context, room, id);
  // Friends, requests and pictures are collected now, because the lookups would miss them after
  // deleteRecords.
  const friendIds = friendIdsOf(store, id);
  const receiverIds = store.friendRequests.find('sender', id).map(({ receiverId }) => receiverId);
  const senderIds = store.friendRequests.find('receiver', id).map(({ senderId }) => senderId);
  const pictures = store.uploads.find('owner', id).filter(({ purpose }) => purpose === 'avatar');

  store.change(() => deleteRecords(store, id));
  sessions.endAll(id);
  for (const friendId of friendIds) tellUser(friendId, socketEvents.socialFriendsUpdated, {});
  for (const receiverId of receiverIds) tellUser(receiverId, socketEvents.socialNotificationsUpdated, {});
  for (const senderId of senderIds) tellUser(senderId, socketEvents.socialSentRequestsUpdated, {});
  for (const picture of pictures) await uploads.remove(picture);
}

export async function deleteUser(context: ServerContext, actor: Readonly<User>, user: Readonly<User>) {
  // An admin can't be deleted this way, and nobody can delete himself.
  if (user.role === 'admin' || user.id === actor.id) throw new Refusal('Forbidden', 403);
  await deleteAccount(context, user);
}
