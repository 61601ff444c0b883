interface GameDeveloperPanelProps {
  gameSlug?: string;
  roomId?: string;
  matchId?: string;
  token?: string;
  gamePaused?: boolean;
  pauseDisabled?: boolean;
  showGamePause?: boolean;
  panelOpen: boolean;
  onClosePanel: () => void;
  showBotChatDebug: boolean;
  onShowBotChatDebugChange: (value: boolean) => void;
  onStartChessCheckmatePreview?: () => void;
}

/** Place for a panel of developers in a match; shows nothing. */
export const GameDeveloperPanel = (_: GameDeveloperPanelProps) => null;

/** Place for a panel of developers in the lobby; shows nothing. */
export const DeveloperRoomPanel = (_: { roomId: string; onClose?: () => void }) => null;
