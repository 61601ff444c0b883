/*
 * Sends the answers to friend requests through one mutation, driven by a table that pairs each
 * answer with its server call and the queries it outdates. The ids under way are kept in state,
 * which blocks a repeated answer and lets a row show that it is being updated.
 */
import { useMutation, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import {
  deleteFriendsRequest,
  postFriendsRequestAccept,
  postFriendsRequestReject,
} from '#core/rest/friends.ts';
import { readSessionToken } from '#core/session/store.ts';

/**
 * Accepting also changes the friends, while rejecting and cancelling each touch one list of
 * requests.
 */
const answers = {
  accept: { send: postFriendsRequestAccept, changes: ['notifications', 'friends'] },
  reject: { send: postFriendsRequestReject, changes: ['notifications'] },
  cancel: { send: deleteFriendsRequest, changes: ['sentFriendRequests'] },
};

/** Accepts and rejects received friend requests, and withdraws sent ones. */
export function useRequestAnswers() {
  const cache = useQueryClient();
  // A list, because requests of several people can be answered at the same time.
  const [pendingIds, setPendingIds] = useState<readonly string[]>([]);
  const { mutate } = useMutation({
    mutationFn: ({ answer, id }: { answer: keyof typeof answers; id: string }) =>
      answers[answer].send(id, readSessionToken()),
    onMutate: ({ id }) => setPendingIds((ids) => [...ids, id]),
    // The mutation waits for this promise before `onSettled`, so the id stays pending until the
    // refetch has ended and the buttons do not become active again on an answered request.
    onSuccess: (_, { answer }) =>
      Promise.all(answers[answer].changes.map((key) => cache.invalidateQueries({ queryKey: [key] }))),
    // Runs after a failure too, so that the answer can be tried again.
    onSettled: (_, __, { id }) => setPendingIds((ids) => ids.filter((pending) => pending !== id)),
  });
  const give = (answer: keyof typeof answers) => (id: string) => {
    if (!pendingIds.includes(id)) mutate({ answer, id });
  };
  return {
    isUpdatingRequest: (id: string) => pendingIds.includes(id),
    onAccept: give('accept'),
    onReject: give('reject'),
    onCancel: give('cancel'),
  };
}
