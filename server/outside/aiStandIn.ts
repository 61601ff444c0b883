import type { AiGateway } from './aiGateway.ts';

/** The first row whose pattern the message matches has the possible answers. */
const replies: [RegExp, string[]][] = [
  [/سلام|درود|hello|\bhi\b/i, ['سلام! 👋', 'سلام، بازی خوبی داشته باشی', 'درود 🙂']],
  [/خداحافظ|بای|فعلا/, ['فعلاً 👋', 'تا بازی بعد!']],
  [/آفرین|عالی|دمت|ایول/, ['ممنون 🙏', 'تو هم خوب بازی می‌کنی']],
  [/شروع|آماده|بزن بریم|زود باش/, ['من آماده‌ام', 'بزن بریم!']],
  [/[?؟]/, ['نمی‌دونم 😅', 'بازی کنیم معلوم می‌شه']],
  [/(?:)/, ['👍', '🙂', 'باشه', 'موفق باشی']],
];

/** Stands in for the AI gateway: answers with ready sentences, and no money is spent. */
export const aiStandIn: AiGateway = {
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
