/*
 * Carries a message from the composer to the server and into the cached thread, and does the same
 * for edits and deletions. The composer's state lives in the conversation's store, where flags
 * such as isSending and isDeleting hold off a second request. Each successful request changes the
 * cached thread first and then has the lists that show it fetched again. A sent text is noted with
 * its id before the request, so that it can be recognised in the thread if the answer gets lost.
 */
import { notifyManager } from '@tanstack/react-query';
import { isPlainTextMessage } from '#core/chatMarkup.ts';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { createMessageId, deleteChatMessage, patchChatMessage, postChatMessages } from '#core/rest/chat.ts';
import { changeThread, withEditedMessage, withMessage, withoutMessage } from '#people/chats/cachedThread.ts';
import { encodeChatReply, getMessageBody } from '#rules/chatMarkup.ts';
import type { DirectMessage } from '#rules/records/social.ts';
import { uneditableMessageNotice } from '#rules/sharedRules.ts';
import { type ChatReplyTarget, type Conversation, scrollToEnd, startEdit } from './conversation.ts';

/**
 * Nobody waits for these, so a slow or failed refresh of a list doesn't hold up the composer.
 */
function refreshLists({ asSupport, cache }: Conversation) {
  void cache.invalidateQueries({ queryKey: ['friends'] });
  if (asSupport) void cache.invalidateQueries({ queryKey: ['support-inbox'] });
}

/** What is left of the composer's text once `sent` has gone: the user may have typed on meanwhile. */
function removeSentText(draft: string, sent: string): string {
  // With the draft 'hello wor' and 'hello' sent, 'wor' stays. A draft that no longer begins with
  // the sent text was rewritten, and is kept whole.
  return draft.startsWith(sent) ? draft.slice(sent.length).trimStart() : draft;
}

/**
 * The reply becomes part of the text, so comparing texts also tells apart the same words sent with
 * another reply.
 */
const bodyOf = (text: string, reply: ChatReplyTarget | null) =>
  reply ? encodeChatReply(reply.id, reply.preview, text) : text;

/**
 * Sends a finished body. Shows a failure, and throws it for the caller. With `attachment`, the id of a file's message,
 * the composer's text is left alone, as it may still have to be sent again.
 */
export async function sendBody(
  conversation: Conversation,
  body: string,
  reply: ChatReplyTarget | null,
  attachment?: { id: string | undefined },
) {
  const { asSupport, cache, friendId, store, token } = conversation;
  const text = bodyOf(body, reply);
  const { unsent } = store.getState();
  // Sending the same text again reuses its id, so a first attempt that did arrive still matches.
  // Another text or another reply gets a new id. An attachment brings its own, which may be
  // undefined.
  const { id } = attachment ?? (unsent?.text === text ? unsent : { id: createMessageId() });
  // Noted before the answer, which a reload of the page would lose.
  store.setState({ isSending: true, unsent: attachment ? unsent : { text, id } });
  let message: DirectMessage;
  try {
    message = await postChatMessages(token, friendId, text, { asSupport, id });
  } catch (error) {
    // The note outlives the failure, as the next attempt takes its id from here. An attachment
    // puts back the note that was there before.
    store.setState({ isSending: false, unsent: attachment ? unsent : { text, id } });
    showFailure(error, 'ارسال پیام ناموفق بود.');
    throw error;
  }
  // Both in one frame, so that a sent picture takes the place of its upload.
  notifyManager.batch(() => {
    changeThread(cache, conversation, withMessage(message));
    // Scheduled inside the batch, this runs along with the cache's own notifications when the
    // batch ends. The reply is cleared only if it is still the one that was sent; one chosen
    // meanwhile stays.
    notifyManager.schedule(() =>
      store.setState((state) => ({
        isSending: false,
        upload: null,
        unsent: attachment ? unsent : null,
        reply: state.reply === reply ? null : state.reply,
      })),
    );
  });
  refreshLists(conversation);
}

/** Empties the composer when its text has arrived, though the answer was lost. */
export function dropArrivedText({ store }: Conversation, messages: readonly DirectMessage[]) {
  const { draft, edited, isSending, reply, unsent } = store.getState();
  // During a request sendBody settles the state itself, and during an edit the draft belongs to
  // the edited message. A draft or reply changed since the note was taken no longer matches, and
  // stays.
  if (isSending || edited || !unsent?.id || unsent.text !== bodyOf(draft.trim(), reply)) return;
  if (messages.some(({ id }) => id === unsent.id)) store.setState({ draft: '', reply: null, unsent: null });
}

async function saveEdit(conversation: Conversation, edited: DirectMessage, text: string) {
  const { asSupport, cache, friendId, store, token } = conversation;
  // Kept untrimmed, unlike `text`, because removeSentText compares it with the start of the raw
  // draft.
  const typed = store.getState().draft;
  store.setState({ isSending: true });
  try {
    const changed = await patchChatMessage(token, friendId, edited.id, text, { asSupport });
    changeThread(cache, conversation, withEditedMessage(changed));
    // If the edit was cancelled or another one begun during the request, the draft is no longer
    // this edit's text and must not be touched.
    if (store.getState().edited === edited) {
      store.setState(({ draft }) => ({ edited: null, draft: removeSentText(draft, typed) }));
    }
    refreshLists(conversation);
    showToast('پیام ویرایش شد.', 'success');
  } catch (error) {
    showFailure(error, 'ویرایش پیام ناموفق بود.');
  } finally {
    // Runs after a failure too. The edited message and the draft are then still set, so the user
    // can submit again.
    store.setState({ isSending: false });
  }
}

/** Sends the composer's text, or saves it into the edited message. */
export async function submitDraft(conversation: Conversation) {
  const { store } = conversation;
  const { draft, edited, isSending, reply, upload } = store.getState();
  const text = draft.trim();
  if (!text || isSending || upload) return;
  if (edited) return saveEdit(conversation, edited, text);
  try {
    await sendBody(conversation, text, reply);
  } catch {
    // sendBody has already shown the failure. Leaving here keeps the draft for another attempt.
    return;
  }
  // An edit begun during the request has put its own text into the composer, which must stay.
  store.setState((state) => (state.edited ? state : { draft: removeSentText(state.draft, draft) }));
  scrollToEnd(conversation);
}

/**
 * Other kinds of message are turned away with a notice, and the selection is cleared so that the
 * sheet closes.
 */
export function editSelected(conversation: Conversation, message: DirectMessage) {
  if (isPlainTextMessage(message.message)) {
    return startEdit(conversation, message, getMessageBody(message.message));
  }
  conversation.store.setState({ selected: null });
  showToast(uneditableMessageNotice);
}

export function shareSelected({ store }: Conversation, message: DirectMessage) {
  // A body of nothing but spaces becomes null, so there is nothing to share.
  store.setState({ selected: null, shared: getMessageBody(message.message).trim() || null });
}

export async function deleteSelected(conversation: Conversation, message: DirectMessage) {
  const { asSupport, cache, friendId, store, token } = conversation;
  // A second tap during the request would otherwise delete the message twice.
  if (store.getState().isDeleting) return;
  store.setState({ isDeleting: true });
  try {
    const { id } = await deleteChatMessage(token, friendId, message.id, { asSupport });
    changeThread(cache, conversation, withoutMessage(id));
    // An edit of the deleted message or a reply to it would point at nothing, so both are dropped,
    // along with the edit's draft. Spreading `false` adds no field. After a failure none of this
    // runs and the message stays selected.
    store.setState(({ edited, reply }) => ({
      selected: null,
      ...(edited?.id === id && { edited: null, draft: '' }),
      ...(reply?.id === id && { reply: null }),
    }));
    refreshLists(conversation);
    showToast('پیام حذف شد.', 'success');
  } catch (error) {
    showFailure(error, 'حذف پیام ناموفق بود.');
  } finally {
    store.setState({ isDeleting: false });
  }
}
