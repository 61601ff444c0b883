/*
 * Plays out one visit to a room: it draws a game, the people and a winner, makes the chat, counts
 * the start and pays points for each player of a match, and stores the room as already closed.
 * Counters and scores come from `rows.keep` and are changed in place on the player; their final
 * values reach the database when `finish` runs. Match results are written at once instead, and old
 * ones are deleted by position.
 */
import { randomUUID } from 'node:crypto';
import { persianDateInTehran } from '../../players/persianDate.ts';
import { iso } from '../crowdWords.ts';
import { type Player, tehranDay } from './people.ts';
import { readableText } from './talk.ts';
import { below, choose, type PlayedGame, type Year } from './year.ts';

const keptResults = 50;
const matchMs = 6 * 60_000;

/**
 * The last Tehran day asked about and its month, so the calendar is worked out again only when the
 * day changes.
 */
let month = { day: 0, number: 0 };

/** Persian months since year 0. */
function monthOf(time: number): number {
  const day = tehranDay(time);
  if (month.day !== day) {
    const date = persianDateInTehran(time);
    // Year 1403 and month 7 give 16843. The year is part of the number, so the same month a year
    // later counts as another one.
    month = { day, number: date.year * 12 + date.month };
  }
  return month.number;
}

/** Only players without a subscription have a daily limit. */
function countStart({ rows }: Year, player: Player, time: number) {
  const { account, isBot } = player;
  // The two times are compared as text, which works only while both have the same ISO form;
  // `buyProduct` writes this field with `iso` too.
  if (isBot || (account.subscriptionUntil ?? '') > iso(time)) return;
  const day = tehranDay(time);
  player.dailyStarts ??= rows.keep('dailyStarts', { id: account.id, day, count: 0 });
  const { dailyStarts } = player;
  // A count of 3 from the same day becomes 4, one from an earlier day starts again at 1. The day
  // may be overwritten only after this comparison.
  dailyStarts.count = 1 + (dailyStarts.day === day ? dailyStarts.count : 0);
  dailyStarts.day = day;
}

function reward(year: Year, time: number, player: Player, game: PlayedGame, hasWon: boolean) {
  const { rows } = year;
  const { account, results, scores } = player;
  // With 10 points for the game the winner gets 20 and the others 10, and the same number goes to
  // the experience, the game's score, the result and the month.
  const points = hasWon ? game.points * 2 : game.points;
  account.xp += points;
  const score = scores.get(game.id);
  if (score) score.score += points;
  else {
    const id = `${account.id}:${game.id}`;
    scores.set(game.id, rows.keep('gameScores', { id, userId: account.id, gameId: game.id, score: points }));
  }
  results.push(
    rows.put('matchResults', {
      id: randomUUID(),
      userId: account.id,
      gameId: game.id,
      score: points,
      outcome: hasWon ? 'won' : 'lost',
      createdAt: iso(time),
    }),
  );
  // `results` holds row positions, oldest first, so the 51st result deletes the first one.
  if (results.length > keptResults) rows.remove(results.shift() ?? 0);
  const number = monthOf(time);
  player.monthlyPoints ??= rows.keep('monthlyPoints', { id: account.id, month: number, points: 0 });
  const { monthlyPoints } = player;
  monthlyPoints.points = points + (monthlyPoints.month === number ? monthlyPoints.points : 0);
  monthlyPoints.month = number;
}

/** The owner of the room with another person or with bots alone. */
function findPlayers(year: Year, owner: Player, { maxPlayers, minPlayers }: PlayedGame): Player[] {
  // Both limits are included: a game for 2 to 4 draws 0, 1 or 2 on top of 2. A game for one person
  // still gets a room of two.
  const size = Math.max(2, minPlayers + below(year, maxPlayers - minPlayers + 1));
  const guests = year.random() < 0.5 ? [choose(year, year.regulars)] : [];
  const first = below(year, year.bots.length);
  // The doubled list lets the slice run past the end: with 5 bots, a start at 4 and a size of 3 it
  // takes the bots 4, 0 and 1.
  const bots = [...year.bots, ...year.bots].slice(first, first + size);
  // The guest may be the owner, whom the set then keeps once. As many bots as seats were taken, so
  // one of them fills the gap.
  return [...new Set([owner, ...guests, ...bots])].slice(0, size);
}

/** A room with a chat and mostly a match. It is deleted when its people leave; its messages stay. */
export function playInRoom(year: Year, time: number) {
  const { pictures, rows } = year;
  const owner = choose(year, year.regulars);
  const game = year.random() < 0.8 ? owner.favourite : choose(year, year.games);
  const players = findPlayers(year, owner, game);
  const winner = choose(year, players);
  const roomId = randomUUID();
  const files: string[] = [];
  const messages = Array.from({ length: 2 + below(year, 7) }, (_, index) => {
    const { fullName, id, userId } = choose(year, players).account;
    const hasPicture = year.random() < 0.0004;
    if (hasPicture) files.push(pictures.save(id, 'chat', time));
    return {
      id: randomUUID(),
      roomId,
      userUuid: id,
      userId,
      name: fullName,
      message: hasPicture ? `[CHAT_IMAGE:${files.at(-1)}]` : readableText(year),
      createdAt: iso(time + index * 25_000),
    };
  });
  const hasMatch = year.random() < 0.7;
  for (const player of hasMatch ? players : []) {
    countStart(year, player, time);
    reward(year, time + matchMs, player, game, player === winner);
  }
  rows.put('roomChats', {
    id: roomId,
    name: owner.account.fullName,
    gameId: game.id,
    maxPlayers: game.maxPlayers,
    closed: { messageCount: messages.length, lastMessageAt: messages.at(-1)?.createdAt, files },
  });
  rows.put('closedChats', { id: roomId, messages });
}
