/*
 * Renders a fixed conversation through the real message bubble, with texts for plain messages,
 * replies, media, invites and gifts. Most special kinds are built by the chat markup encoders, so
 * the bubble gets encoded strings and has to read them itself. A sample's index decides its time,
 * its seen mark and its place in a group. Gestures on a bubble only write a line to the output in
 * the footer, and the footer's button opens the share sheet.
 */
import { useState } from 'react';
import { encodeChatImage, encodeChatMusic, encodeChatVideo, encodeChatVoice } from '#core/chatMarkup.ts';
import { encodeChatReply, encodeRoomInvite } from '#rules/chatMarkup.ts';
import { MediaPlayerBar } from '#shell/frame/MediaPlayerBar.tsx';
import { MessageBubble } from '#social/messages/MessageBubble.tsx';
import { ShareToFriendsSheet } from '#social/share/ShareToFriendsSheet.tsx';
import { Button3D } from '#ui/buttons/Button3D.tsx';

/**
 * Builds an absolute address on the page's own origin, so media are requested from whichever host
 * serves the gallery.
 */
const upload = (name: string) => `${location.origin}/Nuvaro/chat_upload/${name}`;
/**
 * Stands for the quoted message in replies and for the room in invites; the samples themselves
 * carry no ids.
 */
const messageId = '44444444-4444-4444-8444-444444444444';

/**
 * `from` decides the side of the bubble and, compared with the neighbours, where a group begins
 * and ends.
 */
interface Sample {
  from: 'me' | 'friend';
  text: string;
  agentName?: string;
}

/**
 * Order matters: inserting a sample shifts the time, seen mark and reported number of all that
 * follow, and can split a group. The first three come from the friend, so sample 0 opens their
 * group and sample 2 closes it.
 */
const samples: Sample[] = [
  { from: 'friend', text: 'سلام! خوبی؟' },
  { from: 'friend', text: 'امشب ساعت 21:30 یه دست حکم بزنیم؟ 😍' },
  { from: 'friend', text: 'رضا و مینا هم هستن' },
  { from: 'me', text: 'سلام 👋' },
  { from: 'me', text: 'بله! فقط از @100200300400 بپرس که Chess رو هم بازی می‌کنه یا نه، 2 دست کافیه 😄' },
  { from: 'friend', text: 'OK, see you at 9 👍\nبه بقیه هم خبر میدم.' },
  { from: 'me', text: encodeChatReply(messageId, 'رضا و مینا هم هستن', 'عالی شد!') },
  {
    from: 'friend',
    text: encodeChatReply(
      messageId,
      'بله! فقط از @100200300400 بپرس که Chess رو هم بازی می‌کنه یا نه، 2 دست کافیه',
      'پرسیدم، میاد',
    ),
  },
  { from: 'me', text: encodeChatImage(upload('photo.jpg')) },
  { from: 'friend', text: encodeChatImage(upload('deleted.jpg')) },
  { from: 'friend', text: encodeChatReply(messageId, 'عکس', encodeChatImage(upload('photo.jpg'))) },
  { from: 'me', text: encodeChatVoice(upload('note.ogg'), 12) },
  { from: 'friend', text: encodeChatVoice(upload('other.ogg'), 75) },
  { from: 'me', text: encodeChatMusic(upload('song.ogg'), 215, 'سنتور نوازی در دستگاه ماهور.mp3') },
  {
    from: 'friend',
    text: encodeChatMusic(upload('tune.ogg'), 184, 'Morning Ride (Live at Tehran).mp3', upload('photo.jpg')),
  },
  { from: 'me', text: encodeChatVideo(upload('clip.webm')) },
  { from: 'friend', text: encodeChatVideo(upload('gone.webm')) },
  {
    from: 'friend',
    text: encodeRoomInvite({ roomId: messageId, gameSlug: 'hokm_pasoor', gameName: 'حکم پاسور' }),
  },
  { from: 'me', text: encodeRoomInvite({ roomId: messageId }) },
  { from: 'me', text: '[ITEM_GIFT:chess_skin_marble|شطرنج مرمری]' },
  { from: 'friend', text: '[ITEM_GIFT:football_pitch_frost_ice|زمین یخ‌زده]' },
  {
    from: 'friend',
    text: 'وااااااااااااااااااااااااااااااااااااااااااااااااااااااااای https://example.com/aaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaa',
  },
  { from: 'me', text: '😂😂😂' },
  { from: 'friend', text: 'درخواست شما بررسی شد.', agentName: 'پشتیبان مریم' },
  { from: 'me', text: '12:30' },
];

/** Every kind of message, with gestures that report themselves, above the player bar. */
export function MessagesScene() {
  // Holds the last gesture with the sample's index, such as "reply 4"; a new gesture replaces it.
  const [report, setReport] = useState('');
  const [isSharing, setSharing] = useState(false);
  return (
    <main className="flex h-dvh flex-col bg-[#2c6aa6]">
      <MediaPlayerBar />
      <div data-testid="messages" className="min-h-0 flex-1 overflow-y-auto pt-3">
        {samples.map(({ from, text, agentName }, index) => {
          // A group ends where the next sender differs. Beyond either end of the list the
          // neighbour is undefined, which differs from both senders, so the first sample opens a
          // group and the last one closes its own. The time below also comes from the index:
          // sample 7 gets hour 8 + 1 and minute 10 + 7, that is 09:17. Minutes stay under 60 up to
          // index 49, so the list can hold fifty samples.
          const isLast = samples[index + 1]?.from !== from;
          return (
            <MessageBubble
              // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes.
              key={index}
              isMine={from === 'me'}
              message={text}
              createdAt={`2026-01-05T${String(8 + Math.floor(index / 4)).padStart(2, '0')}:${10 + index}:00Z`}
              isSeen={index < 12}
              agentName={agentName}
              showTail={isLast}
              isLastInGroup={isLast}
              isFirstInGroup={samples[index - 1]?.from !== from}
              onReply={() => setReport(`reply ${index}`)}
              onLongPress={() => setReport(`actions ${index}`)}
            />
          );
        })}
      </div>
      <footer className="flex items-center gap-3 p-2 text-white">
        <Button3D text="فرستادن" color="green" height="36px" onClick={() => setSharing(true)} />
        <output>{report}</output>
      </footer>
      <ShareToFriendsSheet open={isSharing} onClose={() => setSharing(false)} message="سلام" />
    </main>
  );
}
