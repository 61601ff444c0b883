/*
 * Serves the staff's view of one player: his items, his friends and the requests he has sent, with
 * two actions on them. The lists leave out what can no longer be resolved, such as an item outside
 * the catalogue or a user who is gone. The actions instead refuse with 404 when the item or
 * request is not his.
 */
import { findCatalogueItem } from '#rules/items.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { AdminUserFriends, AdminUserItem } from '#rules/records/staffPeople.ts';
import type { ServerContext } from '../context.ts';
import { personRecord } from '../players/account.ts';
import { Refusal } from '../refusal.ts';
import { itemEffect } from '../shop/items.ts';
import { answerRequest } from '../social/friends.ts';
import { requestList } from '../store/social.ts';
import type { Store } from '../store.ts';

export function listUserItems({ store }: ServerContext, userId: UserId): AdminUserItem[] {
  // Read once as a set, so that each owned item needs only a lookup.
  const selected = new Set(store.itemSelections.find('user', userId).map(({ itemId }) => itemId));
  return store.ownedItems.find('user', userId).flatMap(({ itemId }) => {
    const item = findCatalogueItem(itemId);
    if (!item) return [];
    const { gameSlug, id, name } = itemEffect(store, item);
    return [{ id, name, gameSlug, selected: selected.has(id) }];
  });
}

/** Without a refund. */
export function takeItem({ store }: ServerContext, userId: UserId, itemId: string) {
  const owned = store.ownedItems.find('user', userId).find((item) => item.itemId === itemId);
  if (!owned) throw new Refusal('Item not found', 404);
  // Grouped in one `change`, because a selection left behind would point at an item that he no
  // longer owns.
  store.change(() => {
    store.ownedItems.delete(owned.id);
    for (const selection of store.itemSelections.find('user', userId)) {
      if (selection.itemId === itemId) store.itemSelections.delete(selection.id);
    }
  });
}

/**
 * Keeps the order of the ids and drops those without an account, so the result can be shorter than
 * the input.
 */
const peopleOf = (store: Store, userIds: UserId[]) =>
  userIds.flatMap((id) => {
    const user = store.users.get(id);
    return user ? [personRecord(user)] : [];
  });

export function listUserFriends({ store }: ServerContext, userId: UserId): AdminUserFriends {
  // A friendship holds the ids of both friends, so his own is filtered out.
  const friendIds = store.friendships
    .find('user', userId)
    .flatMap(({ userIds }) => userIds.filter((id) => id !== userId));
  // Only requests still waiting for an answer; one whose receiver is gone is dropped below.
  const requests = store.friendRequests.find('list', requestList(userId, 'sent', 'waiting'));
  return {
    friends: peopleOf(store, friendIds),
    outgoingRequests: requests.flatMap(({ id, receiverId }) =>
      peopleOf(store, [receiverId]).map((receiver) => ({ request: { id }, receiver })),
    ),
  };
}

/** Accepts a request that this user sent, in its receiver's place. */
export function acceptRequestFor(context: ServerContext, senderId: UserId, requestId: string) {
  const request = context.store.friendRequests.get(requestId);
  // An unknown id gives undefined here, so a missing request and one from another sender get the
  // same answer.
  if (request?.senderId !== senderId) throw new Refusal('Friend request not found', 404);
  // The receiver's id is passed as that of the person who answers, since the sender cannot accept
  // his own request.
  answerRequest(context, request.receiverId, requestId, 'accepted');
}
