/*
 * Keeps the participants in the voice store, one entry per UUID and sorted by `userId`. Adding and
 * changing both go through `putParticipant`, which rebuilds the list, while removal filters it and
 * so keeps the order.
 */
import type { UserId } from '#rules/records/ids.ts';
import type { VoiceParticipant } from '#rules/records/voice.ts';
import { voiceStore } from './store.ts';

/** One entry for each person; the last one wins. */
export const listParticipants = (participants: VoiceParticipant[]) =>
  [...new Map(participants.map((entry) => [entry.userUuid, entry])).values()].sort((one, other) =>
    one.userId.localeCompare(other.userId),
  );

/**
 * The new entry is appended after an older one with the same UUID and therefore replaces it.
 */
export const putParticipant = (entry: VoiceParticipant) =>
  voiceStore.setState(({ participants }) => ({ participants: listParticipants([...participants, entry]) }));

export const removeParticipant = (userUuid: UserId) =>
  voiceStore.setState(({ participants }) => ({
    participants: participants.filter((entry) => entry.userUuid !== userUuid),
  }));

/**
 * Ignores unknown participants, so a late message cannot bring back somebody who was removed.
 */
export function changeParticipant(userUuid: UserId, change: Partial<VoiceParticipant>) {
  const known = voiceStore.getState().participants.find((entry) => entry.userUuid === userUuid);
  if (known) putParticipant({ ...known, ...change });
}

/** Changes the user's own entry, also in the list of participants. */
export function changeOwnEntry(change: Partial<VoiceParticipant>) {
  const { currentUser } = voiceStore.getState();
  if (!currentUser) return;
  voiceStore.setState({ currentUser: { ...currentUser, ...change } });
  changeParticipant(currentUser.userUuid, change);
}
