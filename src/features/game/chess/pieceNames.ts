/*
 * Persian names of pieces and colours, where the `Record` types make the compiler demand an entry
 * for each one.
 */
import type { ChessColor, ChessPieceType, ChessPromotion } from '#rules/chess/pieces.ts';

export const chessPromotionNames: Readonly<Record<ChessPromotion, string>> = {
  queen: 'وزیر',
  rook: 'رخ',
  bishop: 'فیل',
  knight: 'اسب',
};

/**
 * Reuses the promotion names, so those four are worded in one place.
 */
export const chessPieceNames: Readonly<Record<ChessPieceType, string>> = {
  ...chessPromotionNames,
  king: 'شاه',
  pawn: 'پیاده',
};

export const chessColorNames: Readonly<Record<ChessColor, string>> = { white: 'سفید', black: 'سیاه' };
