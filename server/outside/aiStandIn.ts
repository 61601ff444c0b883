import { normalizeSearchText } from '#rules/bot-flow/searchText.ts';
import type { AiGateway } from './aiGateway.ts';

/** The first row whose pattern the message matches has the possible answers. */
const replies: [RegExp, string[]][] = [
  [/سلام|درود|hello|\bhi\b/i, ['سلام! 👋', 'سلام، بازی خوبی داشته باشی', 'درود 🙂']],
  [/خداحافظ|بای|فعلا/, ['فعلاً 👋', 'تا بازی بعد!']],
  [/آفرین|عالی|دمت|ایول/, ['ممنون 🙏', 'تو هم خوب بازی می‌کنی']],
  [/شروع|آماده|بزن بریم|زود باش/, ['من آماده‌ام', 'بزن بریم!']],
  [/[?؟]/, ['نمی‌دونم 😅', 'بازی کنیم معلوم می‌شه']],
  [/(?:)/, ['که این‌طور 🙂', 'چه جالب 😄', 'اوهوم 🙂', 'ایول 👍']],
];

const wordsOf = (text: string) =>
  normalizeSearchText(text.replaceAll('\u200c', '')).match(/[\p{L}\p{M}\p{Nd}]+/gu) ?? [];

/** The words are alike when one begins with the other. */
const isAlike = (one: string, other: string) =>
  one === other ||
  (Math.min(one.length, other.length) >= 3 && (one.startsWith(other) || other.startsWith(one)));

/** Stands in for the AI gateway: answers with ready sentences, and no money is spent. */
export const aiStandIn: AiGateway = {
  /** At least half of a text's words are in the message. */
  async matches(_connection, texts, message) {
    const said = wordsOf(message);
    return texts.some((text) => {
      const meant = wordsOf(text);
      const found = meant.filter((word) => said.some((other) => isAlike(word, other)));
      return found.length > 0 && found.length * 2 >= meant.length;
    });
  },
  async reply(_connection, lines) {
    const message = lines.at(-1)?.content.replace(/^[^:]*: /, '') ?? '';
    const choices = replies.find(([pattern]) => pattern.test(message))?.[1] ?? [];
    const text = choices[Math.floor(Math.random() * choices.length)] ?? '';
    return { text, model: 'local-stand-in' };
  },
  async readCredit() {
    return { configured: true, remainingTomans: 250_000, accountTier: 'آزمایشی' };
  },
};
