/*
 * Drops changelog lines that name a rival store, a download source or one of the given hosts, but
 * only for sources listed in competitors.
 */
import type { AppSource } from '#rules/records/account.ts';

const websites = /دانلود\s*(?:از\s*)?(?:سایت|فروشگاه)|فایل\s*apk|\.apk\b|نسخه\s*(?:سایت|مستقیم|مایکت|بازار)/i;
const otherStore = /گوگل\s*پلی|google\s*play|play\s*store/i;
const competitors: Partial<Record<AppSource, RegExp>> = {
  bazaar: /مایکت|myket/i,
  myket: /کافه\s*بازار|cafe\s*bazaar/i,
};

/** App stores reject builds that mention other sources of the app, so such lines are removed there. */
export function filterChangelogForStore(
  lines: readonly string[],
  source: AppSource,
  hostNames: readonly string[],
): string[] {
  const competitor = competitors[source];
  const isForbidden = (line: string) => {
    if (!competitor) return false;
    // Persian compounds often contain a zero-width non-joiner, which \s does not match; as a space
    // it does.
    const text = line.replaceAll('\u200c', ' ');
    const names = hostNames.some((name) => name && text.toLowerCase().includes(name.toLowerCase()));
    return names || [websites, otherStore, competitor].some((pattern) => pattern.test(text));
  };
  const kept = lines.filter((line) => line.trim() !== '' && !isForbidden(line));
  if (kept.length > 0) return kept;
  // A store never gets an empty list; other sources get their blank lines back.
  return competitor ? ['بهبود عملکرد و رفع اشکال.'] : [...lines];
}
