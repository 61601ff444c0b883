/*
 * Chooses the view for parsed message content by its `kind`. Pictures are drawn here as a linked
 * thumbnail; the other kinds go to their own card, player or text component. The sender's side is
 * passed on to the voice, music and gift views, while the rest look the same for both.
 */
import { getThumbnailUrl } from '#core/hostMedia.ts';
import { HostMediaImage } from '#ui/pictures/HostMediaImage.tsx';
import { ItemGiftCard, RoomInviteCard } from './MessageCards.tsx';
import { MessageText } from './MessageText.tsx';
import type { MessageContent } from './messageContent.ts';
import { ChatVideoPlayer } from './players/ChatVideoPlayer.tsx';
import { MusicMessagePlayer } from './players/MusicMessagePlayer.tsx';
import { VoiceNotePlayer } from './players/VoiceNotePlayer.tsx';

export function MessageBody({ content, isMine }: { content: MessageContent; isMine: boolean }) {
  // Each case narrows `content` to the fields of its kind, so `durationSec`, for instance, can be
  // read for voice and music.
  switch (content.kind) {
    case 'image':
      // The link leads to the full picture, while the thumbnail keeps the chat light. Without
      // `draggable={false}` the browser could start dragging the link and cut off a swipe across
      // the picture.
      return (
        <a
          href={content.url}
          target="_blank"
          rel="noopener noreferrer"
          draggable={false}
          className="message-square"
        >
          <HostMediaImage
            src={getThumbnailUrl(content.url, 720, 720, 80)}
            alt="عکس ارسالی"
            className="size-full object-cover"
          />
        </a>
      );
    case 'video':
      return <ChatVideoPlayer url={content.url} />;
    case 'voice':
      return <VoiceNotePlayer url={content.url} durationSec={content.durationSec} isMine={isMine} />;
    case 'music':
      return (
        <MusicMessagePlayer
          url={content.url}
          durationSec={content.durationSec}
          fileName={content.fileName}
          coverUrl={content.coverUrl}
          isMine={isMine}
        />
      );
    case 'invite':
      return <RoomInviteCard {...content} />;
    case 'gift':
      return <ItemGiftCard {...content} isMine={isMine} />;
    case 'text':
      return <MessageText text={content.text} />;
  }
}
