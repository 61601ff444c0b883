import { normalizeSearchText } from '#rules/bot-flow/searchText.ts';

/** The form in which messages and patterns are compared; half-spaces do not count. */
export const fold = (text: string) => normalizeSearchText(text.replaceAll('\u200c', ''));

/** "سلاممم!!" is "سلام". */
export const onlyWords = (text: string) =>
  fold(text)
    .replace(/[^\p{L}\p{M}\p{Nd}]+/gu, ' ')
    .replace(/(\p{L})\1{2,}/gu, '$1')
    .trim();

const wordsOf = (text: string) => onlyWords(text).split(' ');

const spaced = (text: string) => ` ${onlyWords(text)} `;

const hasPhrase = (text: string, phrases: readonly string[]) => {
  const searched = spaced(text);
  return phrases.some((phrase) => phrase.trim() !== '' && searched.includes(spaced(phrase)));
};

const greetings = ['سلام', 'درود', 'های', 'salam', 'slm', 'hi', 'hello'];
const greeted = ['علیکم', 'به', 'همه', 'همگی', 'بچه', 'ها', 'بچه‌ها', 'دوستان'].map(fold);

/** A greeting and nothing else. */
export function isGreeting(text: string): boolean {
  const others = wordsOf(text).filter((word) => !greetings.includes(word));
  return others.length < wordsOf(text).length && others.every((word) => greeted.includes(word));
}

const readyCalls = [
  'همه آماده',
  'همگی آماده',
  'آماده شید',
  'آماده بشید',
  'آماده شین',
  'آماده بشین',
  'آماده کنید',
  'آماده بزنید',
  'ردی بدید',
  'ردی بدین',
  'ردی کنید',
  'ردی بزنید',
  'همه ردی',
];

/** Asks everybody in the room to get ready. */
export const isReadyCall = (text: string) => hasPhrase(text, readyCalls);

const insults = [
  'احمق',
  'ابله',
  'کودن',
  'نفهم',
  'خنگ',
  'خر',
  'الاغ',
  'گاو',
  'کثافت',
  'آشغال',
  'اشغال',
  'عوضی',
  'لجن',
  'بی‌شعور',
  'بی شعور',
  'بی‌ادب',
  'بی ادب',
  'بی‌ناموس',
  'بی ناموس',
  'بی‌شرف',
  'بی شرف',
  'بی‌غیرت',
  'بی غیرت',
  'مرتیکه',
  'زنیکه',
  'حرومزاده',
  'حروم‌زاده',
  'حرامزاده',
  'پدرسگ',
  'پدر سگ',
  'خفه شو',
  'خفه',
  'گمشو',
  'گم شو',
  'گوه',
  'جنده',
  'کونی',
  'کیر',
  'کسکش',
  'کس کش',
  'کصکش',
  'کص کش',
  'دیوث',
  'لاشی',
  'ahmagh',
  'bishoor',
  'koskesh',
  'jende',
  'idiot',
  'stupid',
  'fuck',
  'bitch',
];

/** "احمقی", "احمقا" and "احمق‌ها" insult like "احمق". */
const insult = new RegExp(` (?:${insults.map((word) => spaced(word).trim()).join('|')})(?:ی|ه|ا|ها)? `, 'u');

export const isInsult = (text: string) => insult.test(spaced(text));

/** Whether the text says one of the names, or the first word of one. */
export const saysName = (text: string, names: readonly string[]) =>
  hasPhrase(
    text,
    names.flatMap((name) => [name, wordsOf(name)[0] ?? '']),
  );
