import { useStore } from 'zustand';
import { type ChatMediaState, chatMediaPlayerStore } from '#core/audio/chatMediaPlayer.ts';

interface ChatMediaOptions {
  kind: 'voice' | 'music';
  coverUrl?: string;
}

export interface ChatMediaPlayback
  extends Pick<ChatMediaState, 'isPlaying' | 'isLoading' | 'currentTime' | 'duration' | 'bufferPercent'> {
  /** 0 to 100. */
  progress: number;
  togglePlayback: () => void;
  handleSeek: (seconds: number) => void;
}

const atRest = { isPlaying: false, isLoading: false, currentTime: 0, duration: 0, bufferPercent: 0 };

/** The app's chat player as one message sees it: at rest while another message plays. */
export function useChatMediaPlayback(
  url: string,
  durationSec: number,
  { kind, coverUrl }: ChatMediaOptions,
): ChatMediaPlayback {
  // The same value for all other messages, so that they are not rendered while one plays.
  const player = useStore(chatMediaPlayerStore, (state) => (state.url === url ? state : atRest));
  const { isPlaying, isLoading, currentTime, bufferPercent } = player;
  const duration = player.duration > 0 ? player.duration : durationSec;
  const play = (startTime?: number) =>
    chatMediaPlayerStore.getState().play({ url, kind, coverUrl, duration: durationSec, startTime });

  return {
    isPlaying,
    isLoading,
    currentTime,
    duration,
    bufferPercent,
    progress: duration > 0 ? Math.min(100, (currentTime / duration) * 100) : 0,
    togglePlayback: () => {
      if (isPlaying || isLoading) chatMediaPlayerStore.getState().pause();
      else play();
    },
    handleSeek: (seconds) => {
      const current = chatMediaPlayerStore.getState();
      if (current.url === url) current.seek(seconds);
      else play(seconds);
    },
  };
}
