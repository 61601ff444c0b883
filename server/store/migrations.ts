import type Database from 'better-sqlite3';

/** A record as an earlier version of the program has stored it. */
export interface OldRecord {
  id: string;
  [field: string]: unknown;
}

/** Replaces each record of a collection, oldest first; null removes it. */
export type Convert = (collection: string, replace: (record: OldRecord) => OldRecord | null) => void;

/**
 * A change of what is stored, applied once to each database:
 *
 *     const addBadges: Migration = (convert) => convert('users', (user) => ({ ...user, badges: [] }));
 *
 * The types of `store/` describe records after the last migration, so a migration must not use them, nor any other code
 * that may change later. One that writes with SQL also drops the tables `<collection>.<index>`, to have them built anew.
 *
 * Stop `npm run dev` while you write one: its restarts would apply it half-finished, and the rest never.
 */
export type Migration = (convert: Convert, sqlite: Database.Database) => void;

/** Table arena knows whose turns have been skipped; in a running match it counts from now on. */
const countTableArenaTurns: Migration = (convert) =>
  convert('matches', (match) => {
    const { slug, state } = match;
    if (slug !== 'table_arena' || typeof state !== 'object') return match;
    return { ...match, state: { playedIds: [], ...state } };
  });

/** The companion devices of bots outlived the sessions of the staff members who acted as these bots. */
const endOrphanedSessions: Migration = (convert) => {
  const open = new Set<unknown>([null]);
  convert('sessions', (session) => {
    if (session.ended) return session;
    if (!open.has(session.parentId)) return { ...session, ended: 'revoked' };
    open.add(session.id);
    return session;
  });
};

/** A match knows when it started; of a running one, its last change is the only known time. */
const dateMatchStarts: Migration = (convert) =>
  convert('matches', (match) => ({ startedAt: match.changedAt, ...match }));

/** Steps of signing in whose answer was lost can be repeated, though not those of earlier versions. */
const addSignInAttempts: Migration = (convert) =>
  convert('challenges', (challenge) => ({
    attemptId: null,
    publicKey: null,
    sentAt: null,
    sessionId: null,
    ...challenge,
  }));

/** The latest matches of a player are one record, as they are only read together. */
const groupMatchResults: Migration = (_convert, sqlite) =>
  sqlite.exec(`
    CREATE TABLE IF NOT EXISTS matchResults (position INTEGER PRIMARY KEY, id TEXT NOT NULL, json TEXT NOT NULL);
    CREATE TEMP TABLE players AS
      SELECT json ->> 'userId' AS id, json_group_array(json_remove(json, '$.userId') ORDER BY position) AS latest
      FROM matchResults GROUP BY 1;
    DELETE FROM matchResults;
    INSERT INTO matchResults (id, json) SELECT id, json_object('id', id, 'latest', json(latest)) FROM players;
    DROP TABLE players`);

const supportHandle = '100000000001';
const welcomeText = 'سلام! به نوارو خوش آمدی 🎉 اگر سؤالی داشتی یا مشکلی پیش آمد، همین‌جا برایمان بنویس.';

/** What lists show of the messages between two users became a record of its own. */
const gatherThreads: Migration = (_, sqlite) => {
  const hasMessages = sqlite.prepare("SELECT 1 FROM sqlite_schema WHERE name = 'directMessages'").get();
  if (!hasMessages) return;
  const findUser = sqlite.prepare("SELECT id FROM users WHERE json ->> 'userId' = ?").pluck();
  const supportId = findUser.get(supportHandle) ?? '';
  sqlite.exec('CREATE TABLE threads (position INTEGER PRIMARY KEY, id TEXT NOT NULL, json TEXT NOT NULL)');
  // Of the other columns of `pairs`, SQLite takes the values from the row with the latest time.
  sqlite
    .prepare(`
      WITH messages AS (
        SELECT position, json ->> 'senderId' AS sender, json ->> 'receiverId' AS receiver,
          json ->> 'createdAt' AS time, NOT json ->> 'isSeen' AS isUnseen,
          coalesce(json ->> 'adminSeen', 0) = 0 AS isUnmoderated
        FROM directMessages
      ), pairs AS (
        SELECT min(sender, receiver) AS one, max(sender, receiver) AS other,
          sum(isUnseen AND receiver < sender) AS unseenByOne,
          sum(isUnseen AND receiver > sender) AS unseenByOther,
          sum(isUnmoderated) AS unmoderatedCount, count(*) AS messageCount, max(time), position
        FROM messages GROUP BY one, other
      )
      INSERT INTO threads (id, json)
      SELECT one || ':' || other, json_object(
        'id', one || ':' || other,
        'userIds', json_array(one, other),
        'last', json(json),
        'unseen', json_array(unseenByOne, unseenByOther),
        'unmoderatedCount', unmoderatedCount,
        'support', CASE
          WHEN $supportId NOT IN (one, other) THEN NULL
          WHEN messageCount = 1 AND json ->> 'message' = $welcomeText THEN 'welcomed'
          ELSE 'written'
        END
      )
      FROM pairs JOIN directMessages USING (position)`)
    .run({ supportId, welcomeText });
};

/** In the order in which they are applied. New ones go to the end; those that have been released stay as they are. */
export const migrations: readonly Migration[] = [
  countTableArenaTurns,
  endOrphanedSessions,
  dateMatchStarts,
  addSignInAttempts,
  groupMatchResults,
  gatherThreads,
];
