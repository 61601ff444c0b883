import type { UserId } from '../records/ids.ts';
import type { GamePlayer, TurnGameState } from '../records/match.ts';
import { cardKey } from '../sharedRules.ts';
import {
  type HokmCard,
  type HokmCardId,
  type HokmSuit,
  type HokmTeam,
  type HokmTrickPlay,
  isHokmCardPlayable,
  resolveHokmTrick,
  sortHokmHand,
} from './cards.ts';

export interface HokmPlayer extends GamePlayer {
  team: HokmTeam;
  /** 0 to 3; the turn passes in rising order. */
  seatIndex: number;
  handCount: number;
}

export type HokmTrickCount = Record<HokmTeam, number>;

export interface HokmState extends TurnGameState {
  game: 'hokm_pasoor';
  phase: 'choosing_trump' | 'playing' | 'finished';
  players: HokmPlayer[];
  /** The viewer's own cards. Until the trump is chosen only the hakem has any, the first four. */
  myHand: HokmCard[];
  /** In the order played. Empty as soon as the last card of a trick is played. */
  currentTrick: HokmTrickPlay[];
  /** Also set when the card completed a trick. `playedAt` differs for every card. */
  lastPlay: (HokmTrickPlay & { playedAt: string }) | null;
  trumpSuit: HokmSuit | null;
  hakemUserId: UserId;
  tricksWonByTeam: HokmTrickCount;
  /** Who won the last trick. */
  trickLeaderUserId: UserId | null;
  matchWinnerTeam: HokmTeam | null;
  /** Tricks of each player's team by user UUID. */
  score: Record<string, number>;
  endedBy: string | null;
  /** Number of cards that are not dealt yet. */
  deckCount: number;
  /** Id of the shop item with the card images. */
  cardThemeItemId: string | null;
}

export const hokmTricksToWin = 7;

export const hokmSuitNames: Record<HokmSuit, string> = {
  clubs: 'گشنیز',
  diamonds: 'خشت',
  hearts: 'قلب',
  spades: 'پیک',
};
export const hokmTeamNames: Record<HokmTeam, string> = { red: 'قرمز', blue: 'آبی' };

export function getNextHokmPlayer(players: readonly HokmPlayer[], userId: UserId): UserId {
  const seated = [...players].sort((a, b) => a.seatIndex - b.seatIndex);
  const next = seated[(seated.findIndex(({ id }) => id === userId) + 1) % seated.length];
  if (!next) throw new Error('Nobody sits at the table');
  return next.id;
}

export function getHokmWinningTeam({ red, blue }: HokmTrickCount): HokmTeam {
  if (red >= hokmTricksToWin) return 'red';
  if (blue >= hokmTricksToWin) return 'blue';
  return red >= blue ? 'red' : 'blue';
}

export const getHokmScores = (players: readonly HokmPlayer[], tricks: HokmTrickCount) =>
  Object.fromEntries(players.map(({ id, team }) => [id, tricks[team]]));

/** Ends the match with the current number of tricks. */
export function finishHokm<State extends HokmState>(state: State, endedBy: string): State {
  const { players, tricksWonByTeam } = state;
  const matchWinnerTeam = getHokmWinningTeam(tricksWonByTeam);
  const winner = players.find(({ team }) => team === matchWinnerTeam) ?? players[0];
  return {
    ...state,
    status: 'finished',
    phase: 'finished',
    currentTurnUserId: null,
    turnStartedAt: null,
    matchWinnerTeam,
    matchWinnerUserId: winner?.id ?? null,
    score: getHokmScores(players, tricksWonByTeam),
    endedBy,
  };
}

/** The state after a card from `myHand`; null when it may not be played. `now` is an ISO time. */
export function predictHokmPlay<State extends HokmState>(
  state: State,
  userId: UserId,
  cardId: HokmCardId,
  now: string,
): State | null {
  const { currentTrick, currentTurnUserId, myHand, phase, status, trumpSuit } = state;
  if (status !== 'playing' || phase !== 'playing' || currentTurnUserId !== userId || !trumpSuit) return null;
  const card = myHand.find((held) => cardKey(held) === cardId);
  if (!card || !isHokmCardPlayable(myHand, currentTrick, card)) return null;

  const play = { userId, card };
  const trick = [...currentTrick, play];
  const players = state.players.map((player) =>
    player.id === userId ? { ...player, handCount: Math.max(0, player.handCount - 1) } : player,
  );
  const played = {
    ...state,
    players,
    myHand: sortHokmHand(myHand.filter((held) => held !== card)),
    lastPlay: { ...play, playedAt: now },
    turnStartedAt: now,
  };
  if (trick.length < players.length) {
    return { ...played, currentTrick: trick, currentTurnUserId: getNextHokmPlayer(players, userId) };
  }

  const teams = new Map(players.map(({ id, team }) => [id, team]));
  const { winnerTeam, winnerUserId } = resolveHokmTrick(trick, trumpSuit, teams);
  const tricksWonByTeam = { ...state.tricksWonByTeam, [winnerTeam]: state.tricksWonByTeam[winnerTeam] + 1 };
  const taken = { ...played, currentTrick: [], tricksWonByTeam, trickLeaderUserId: winnerUserId };
  const isOver =
    tricksWonByTeam[winnerTeam] >= hokmTricksToWin || players.every(({ handCount }) => handCount === 0);
  return isOver ? finishHokm(taken, 'completed') : { ...taken, currentTurnUserId: winnerUserId };
}
