/*
 * Checks the pure helpers behind the media browser: the grouping and order of entries, the preview
 * kind by file name, and the handling of folder paths. They need neither network nor rendering, so
 * a small entry factory is enough.
 */
import { expect, test } from 'vitest';
import type { MediaEntry } from '#rules/records/staffServer.ts';
import { filePreviewKind, isProfileFolder, parentPath, sortEntries } from './mediaFolder.ts';

/**
 * The name doubles as path, and a missing time means undated.
 */
const entry = (name: string, type: MediaEntry['type'], modifiedAt: string | null = null): MediaEntry => ({
  name,
  relativePath: name,
  type,
  size: 1,
  modifiedAt,
  url: null,
  usedInProfile: false,
});

test('pictures and videos are sorted by time, the rest stays as it was sent', () => {
  const { folders, media, others } = sortEntries([
    entry('b', 'directory'),
    entry('undated a.png', 'image'),
    entry('old.png', 'image', '2026-01-01T00:00:00Z'),
    entry('z.txt', 'file'),
    entry('undated b.png', 'image'),
    entry('new.mp4', 'video', '2026-02-01T00:00:00Z'),
    entry('a', 'directory'),
    entry('a.txt', 'file'),
  ]);
  const namesOf = (entries: MediaEntry[]) => entries.map(({ name }) => name);
  expect(namesOf(folders)).toEqual(['b', 'a']);
  // Undated entries count as time 0 and come last; among equals the names run backwards, so
  // "undated b.png" precedes "undated a.png".
  expect(namesOf(media)).toEqual(['new.mp4', 'old.png', 'undated b.png', 'undated a.png']);
  expect(namesOf(others)).toEqual(['z.txt', 'a.txt']);
});

test.each([
  ['a.JSON', 'text'],
  ['a.M4A', 'audio'],
  ['a.txt.zip', 'other'],
  ['txt', 'other'],
])('%s is previewed as %s', (name, kind) => expect(filePreviewKind(name)).toBe(kind));

test('paths lead up to the root', () => {
  // Empty parts are dropped before the last one is cut off: "/a//b/" becomes a and b, which leaves
  // "a".
  expect(['', 'a', 'a/b/c', '/a//b/'].map(parentPath)).toEqual(['', '', 'a/b', 'a']);
  // "profile_uploads" shares the beginning but lacks the slash after it, and the last one has the
  // name at a deeper level.
  const folders = ['profile_upload', 'profile_upload/old', 'profile_uploads', 'x/profile_upload'];
  expect(folders.filter(isProfileFolder)).toEqual(['profile_upload', 'profile_upload/old']);
});
