/*
 * Checks what the composer, the pending upload and the unsent files hold after sends that succeed,
 * fail or overlap with typing. Each test gets a fresh conversation whose draft is already filled,
 * while the chat REST module is mocked, so submitDraft and sendUpload run for real against made-up
 * answers. Posting succeeds by default; refuse() makes it fail until a test sets another answer.
 * Results are read from the conversation's store, the toasts and the arguments that the mocked
 * calls received.
 */
import { QueryClient } from '@tanstack/react-query';
import { beforeEach, expect, it, test, vi } from 'vitest';
import { toastStore } from '#core/messages/toastStore.ts';
import { ApiError } from '#core/rest/apiError.ts';
import { createMessageId, patchChatMessage, postChatMessages } from '#core/rest/chat.ts';
import type { DirectMessage } from '#rules/records/social.ts';
import { type Conversation, createConversation, startEdit, startReply, writeDraft } from './conversation.ts';
import { sendUpload } from './media/sendUpload.ts';
import { submitDraft } from './sendMessages.ts';

// Vitest hoists this above the imports, so sendUpload gets the mocked functions too.
vi.mock('#core/rest/chat.ts');
// The callback is never run, so scrollToEnd and focusField have no effect here, and the
// conversation's refs can stay null.
vi.stubGlobal('requestAnimationFrame', () => 0);

const sent: DirectMessage = {
  id: 'sent',
  senderId: 'sara',
  receiverId: 'reza',
  message: 'سلام',
  isSeen: false,
  createdAt: '2026-01-01T00:00:00.000Z',
};

let conversation: Conversation;
const state = () => conversation.store.getState();
/**
 * Stands for a change by hand: writeDraft also clears `unsent`, which ends the reuse of a failed
 * text's id.
 */
const type = (draft: string) => writeDraft(conversation, draft);
const lastToast = () => toastStore.getState().toasts.at(-1)?.message;

/**
 * What `run` resolves with becomes the message's body. A rejected `run` is caught inside
 * sendUpload, so awaiting this does not throw and the tests look at the store and toasts instead.
 */
const upload = (run: () => Promise<string>) =>
  sendUpload(conversation, {
    kind: 'image',
    file: new Blob(['x']),
    run,
    failureText: 'آپلود نشد',
    logLabel: 'upload',
  });

beforeEach(() => {
  // Failed uploads and sends are logged by sendUpload, which would clutter the output of tests
  // that fail on purpose.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // The reset drops the calls and any refusal left by the test before; without it the counts and
  // ids below would include older calls.
  vi.mocked(postChatMessages).mockReset().mockResolvedValue(sent);
  const place = { friendId: 'reza', asSupport: false, token: 'token', userId: 'sara' };
  conversation = createConversation({ ...place, cache: new QueryClient() });
  // The draft starts with text so that the upload cases can show that sending a file leaves it
  // alone.
  type('سلام');
});

/**
 * Status 0 counts as a request without an answer, so a file that meets it is kept in unsentFiles.
 */
const refuse = () => {
  vi.mocked(postChatMessages).mockRejectedValue(new ApiError('قطع شد', 0));
};

// Each row holds a name, the action and the draft that must be left after it.
test.each<[string, () => Promise<unknown>, string]>([
  ['a text that was sent', () => submitDraft(conversation), ''],
  [
    'words typed while it was being sent',
    () => {
      // Not awaited yet, so the typing below happens while the message is on its way. The new
      // draft begins with the sent text, and only the rest stays, without the space between.
      const sending = submitDraft(conversation);
      type('سلام خوبی؟');
      return sending;
    },
    'خوبی؟',
  ],
  [
    'another text typed while it was being sent',
    () => {
      // This draft does not begin with the sent text, so nothing is cut from it.
      const sending = submitDraft(conversation);
      type('خداحافظ');
      return sending;
    },
    'خداحافظ',
  ],
  [
    'a failed send',
    () => {
      refuse();
      return submitDraft(conversation);
    },
    'سلام',
  ],
  ['an attachment or a voice note', () => upload(async () => 'url'), 'سلام'],
  ['an upload that failed', () => upload(async () => Promise.reject(new Error('disk'))), 'سلام'],
  [
    'an attachment that could not be sent',
    () => {
      refuse();
      return upload(async () => 'url');
    },
    'سلام',
  ],
])('the composer after %s', async (_name, act, left) => {
  await act();
  // Polled, so that the check does not depend on the store having settled by the time the action
  // resolves.
  await vi.waitFor(() => expect(state()).toMatchObject({ draft: left, isSending: false, upload: null }));
});

it('a text that failed keeps its id until it is written anew', async () => {
  let count = 0;
  vi.mocked(createMessageId).mockImplementation(() => `id ${++count}`);
  refuse();
  await submitDraft(conversation);
  await submitDraft(conversation);
  // Emptying the field and typing the same word gives an equal text, but it is a new message and
  // must get a new id.
  type('');
  type('سلام');
  vi.mocked(postChatMessages).mockResolvedValue(sent);
  await submitDraft(conversation);
  // The fourth argument of a post holds its options. Two failed tries share the first id, and the
  // retyped text takes the second.
  const ids = vi.mocked(postChatMessages).mock.calls.map(([, , , options]) => options?.id);
  expect(ids).toEqual(['id 1', 'id 1', 'id 2']);
});

// The text takes id 1, the lost attachment id 2 and the sent one id 3. The last submit must still
// use id 1, so attachments may neither clear nor replace what is remembered about the text.
it('a text that failed keeps its id while attachments are sent', async () => {
  let count = 0;
  vi.mocked(createMessageId).mockImplementation(() => `id ${++count}`);
  refuse();
  await submitDraft(conversation);
  await upload(async () => 'lost url');
  vi.mocked(postChatMessages).mockResolvedValue(sent);
  await upload(async () => 'url');
  await vi.waitFor(() => expect(state().isSending).toBe(false));
  await submitDraft(conversation);
  const ids = vi.mocked(postChatMessages).mock.calls.map(([, , , options]) => options?.id);
  expect(ids).toEqual(['id 1', 'id 2', 'id 3', 'id 1']);
});

it('a failed attachment says so once: in the words of the server, or its own', async () => {
  await upload(async () => Promise.reject(new Error('internal')));
  expect(lastToast()).toBe('آپلود نشد');
  await upload(async () => Promise.reject(new ApiError('خیلی بزرگ است', 413)));
  expect(lastToast()).toBe('خیلی بزرگ است');
  // Counted before the third failure, which happens after the upload has succeeded. Only the
  // sending may report it, so exactly one toast is added.
  const count = toastStore.getState().toasts.length;
  refuse();
  await upload(async () => 'url');
  expect(lastToast()).toBe('قطع شد');
  expect(toastStore.getState().toasts).toHaveLength(count + 1);
});

it('a file that a lost connection has stopped is sent again, without a second upload or message', async () => {
  vi.mocked(createMessageId).mockReturnValue('id');
  const run = vi.fn(async () => 'url');
  // Only the first upload fails. Posting is refused as well, so the file is stopped once while
  // uploading and then twice while being sent.
  run.mockRejectedValueOnce(new ApiError('قطع شد', 0));
  refuse();
  await upload(run);
  // Expected totals after each retry: the first uploads again and posts for the first time (2, 1);
  // the second already has the body and only posts (2, 2).
  for (const [uploads, messages] of [
    [2, 1],
    [2, 2],
  ]) {
    expect(state()).toMatchObject({ upload: null, unsentFiles: [{ kind: 'image' }] });
    state().unsentFiles[0]?.sendAgain();
    // Checked without waiting, because sendAgain removes the entry before its new attempt begins.
    // If that attempt fails too, it adds a new entry.
    expect(state().unsentFiles).toEqual([]);
    await vi.waitFor(() => expect(state().upload).toBeNull());
    expect([run, postChatMessages].map((call) => vi.mocked(call).mock.calls.length)).toEqual([
      uploads,
      messages,
    ]);
  }
  vi.mocked(postChatMessages).mockResolvedValue(sent);
  state().unsentFiles[0]?.sendAgain();
  await vi.waitFor(() => expect(state()).toMatchObject({ upload: null, isSending: false }));
  expect(state().unsentFiles).toEqual([]);
  expect(new Set(vi.mocked(postChatMessages).mock.calls.map(([, , , options]) => options?.id))).toEqual(
    new Set(['id']),
  );
});

it('a file answers the message that was chosen when it was attached', async () => {
  startReply(conversation, { ...sent, id: 'a'.repeat(36) });
  await upload(async () => 'url');
  // The third argument is the body: a line with the id and preview of the answered message, then
  // the attachment's own body.
  expect(vi.mocked(postChatMessages).mock.lastCall?.[2]).toMatch(/^\[CHAT_REPLY:a{36}\|.*\]\nurl$/);
  await vi.waitFor(() => expect(state().reply).toBeNull());
});

// After the refused patch both the draft and the edited message stay, so a second submit repeats
// the edit instead of posting a new message.
it('an edited message is saved, and a failure keeps the text', async () => {
  startEdit(conversation, sent, 'سلام');
  type('درود');
  vi.mocked(patchChatMessage).mockRejectedValueOnce(new ApiError('قطع شد', 0));
  await submitDraft(conversation);
  expect(state()).toMatchObject({ draft: 'درود', edited: sent });
  vi.mocked(patchChatMessage).mockResolvedValueOnce({ ...sent, message: 'درود' });
  await submitDraft(conversation);
  expect(state()).toMatchObject({ draft: '', edited: null });
  expect(postChatMessages).not.toHaveBeenCalled();
});
