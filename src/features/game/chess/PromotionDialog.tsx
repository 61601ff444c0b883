/*
 * Offers one button for each piece in the rules' promotion list and passes the chosen type to the
 * owner. It keeps no state of its own: the owner has to change `open` after a choice or a close.
 */
import { useEffect, useRef } from 'react';
import { chessPromotionPieces } from '#rules/chess/chess.ts';
import type { ChessColor, ChessPromotion } from '#rules/chess/pieces.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { ChessPieceSprite } from './PieceSprite.tsx';
import { chessPromotionNames } from './pieceNames.ts';

interface PromotionDialogProps {
  open: boolean;
  color: ChessColor;
  atlasUrl: string | null;
  onChoose: (piece: ChessPromotion) => void;
  onClose: () => void;
}

export function PromotionDialog({ open, color, atlasUrl, onChoose, onClose }: PromotionDialogProps) {
  const queen = useRef<HTMLButtonElement>(null);
  useEffect(() => {
    // Runs when `open` becomes true. A parent's effects run after its children's, so this focus
    // comes after whatever the dialog focuses in an effect of the same commit.
    if (open) queen.current?.focus();
  }, [open]);

  return (
    <AppDialog open={open} onClose={onClose} title="تبدیل پیاده">
      <div className="grid grid-cols-4 gap-2">
        {chessPromotionPieces.map((type) => (
          <button
            key={type}
            ref={type === 'queen' ? queen : undefined}
            type="button"
            className="chess-promotion"
            onClick={() => onChoose(type)}
          >
            <span className="relative aspect-square w-full">
              <ChessPieceSprite atlasUrl={atlasUrl} piece={{ type, color }} grassSkin={false} />
            </span>
            {chessPromotionNames[type]}
          </button>
        ))}
      </div>
    </AppDialog>
  );
}
