import { randomUUID } from 'node:crypto';
import { defaultBotScoreMultiplier } from '#rules/administrativeDefaults.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import type { ServerContext } from '../context.ts';
import { createUser } from '../players/account.ts';
import { persianDateInTehran, writePersianDate } from '../players/persianDate.ts';
import { addResult } from '../players/results.ts';
import { scoreKey } from '../store/games.ts';
import { readFaces } from './faces.ts';

/**
 * Name, the name as spoken, province, city. Women and men alternate; the pictures in `faces/` are in the same order.
 */
const people: [fullName: string, realName: string, province: string, city: string][] = [
  ['سارا', 'سارا', 'تهران', 'تهران'],
  ['Amir.R', 'امیر', 'تهران', 'شهریار'],
  ['نگار ✨', 'نگار', 'اصفهان', 'اصفهان'],
  ['رضا رضایی', 'رضا', 'خراسان رضوی', 'مشهد'],
  ['مهسا', 'مهسا', 'فارس', 'شیراز'],
  ['Arash', 'آرش', 'البرز', 'کرج'],
  ['هستی', 'هستی', 'گیلان', 'رشت'],
  ['محمد۷۷', 'محمد', 'آذربایجان شرقی', 'تبریز'],
  ['الناز', 'الناز', 'آذربایجان غربی', 'ارومیه'],
  ['پارسا', 'پارسا', 'مازندران', 'ساری'],
  ['زهرا', 'زهرا', 'قم', 'قم'],
  ['علی جی', 'علی', 'خوزستان', 'اهواز'],
  ['Yasi', 'یاسمن', 'مازندران', 'بابل'],
  ['سینا', 'سینا', 'همدان', 'همدان'],
  ['پریسا', 'پریسا', 'کرمان', 'کرمان'],
  ['مهدی شیرازی', 'مهدی', 'فارس', 'شیراز'],
  ['آیدا', 'آیدا', 'اردبیل', 'اردبیل'],
  ['حامد', 'حامد', 'یزد', 'یزد'],
  ['ملیکا', 'ملیکا', 'کرمانشاه', 'کرمانشاه'],
  ['Kian', 'کیان', 'تهران', 'پردیس'],
  ['شیما', 'شیما', 'لرستان', 'خرم‌آباد'],
  ['بهنام', 'بهنام', 'کردستان', 'سنندج'],
  ['ستاره', 'ستاره', 'سمنان', 'شاهرود'],
  ['دانیال', 'دانیال', 'گلستان', 'گرگان'],
  ['رها', 'رها', 'مرکزی', 'اراک'],
  ['فرهاد', 'فرهاد', 'قزوین', 'قزوین'],
  ['نازنین', 'نازنین', 'بوشهر', 'بوشهر'],
  ['عمو کامران', 'کامران', 'گیلان', 'لاهیجان'],
  ['مامان پری', 'پروانه', 'اصفهان', 'کاشان'],
  ['Robo Reza', 'رضا', 'زنجان', 'زنجان'],
  ['غزل', 'غزل', 'خراسان رضوی', 'نیشابور'],
  ['پویا', 'پویا', 'هرمزگان', 'بندرعباس'],
  ['ترانه', 'ترانه', 'هرمزگان', 'قشم'],
  ['Mani', 'مانی', 'هرمزگان', 'کیش'],
  ['باران', 'باران', 'مازندران', 'رامسر'],
  ['سهراب', 'سهراب', 'سیستان و بلوچستان', 'زاهدان'],
  ['لیلا', 'لیلا', 'ایلام', 'ایلام'],
  ['امید', 'امید', 'چهارمحال و بختیاری', 'شهرکرد'],
  ['عسل', 'عسل', 'آذربایجان شرقی', 'مراغه'],
  ['کوروش', 'کوروش', 'فارس', 'مرودشت'],
];

const bios = [
  'شطرنج یا دوز؟ هر دو!',
  'آخر شب‌ها آنلاینم 🌙',
  null,
  'فقط برای برد بازی می‌کنم 😎',
  'منچ‌باز حرفه‌ای',
  null,
  'چای، موسیقی، بازی',
  'تازه‌کارم، مهربون باشید',
];

const difficulties: BotDifficulty[] = ['easy', 'medium', 'medium', 'hard'];

const playedSlugs = ['tic_tac_toe', 'chess', 'quoridor', 'ludo', 'hokm_pasoor', 'football', 'billiards'];
const dayMs = 86_400_000;

/** Creates bots of all levels, with pictures and past results, in one transaction. */
export async function seedBots({
  now,
  random,
  store,
  uploads,
}: Pick<ServerContext, 'now' | 'random' | 'store' | 'uploads'>) {
  const below = (limit: number) => Math.floor(random() * limit);
  const games = playedSlugs.flatMap((slug) => store.games.first('slug', slug) ?? []);
  const faces = await readFaces();
  const portraits = await Promise.all(
    people.map(async (_, index) => {
      const id = randomUUID();
      const face = faces.get(`face-${String(index + 1).padStart(2, '0')}`);
      return { id, avatarUrl: face ? await uploads.save(face, 'image', 'avatar', id) : null };
    }),
  );

  function createBot(index: number, [fullName, realName, province, city]: (typeof people)[number]) {
    const standing = random() ** 2;
    const birthYear = persianDateInTehran(now()).year - 16 - below(24);
    const { id: userId } = createUser(store, now(), {
      ...portraits[index],
      fullName,
      role: 'bot',
      gender: index % 2 === 0 ? 'female' : 'male',
      birthDateShamsi: writePersianDate({ year: birthYear, month: 1 + below(12), day: 1 + below(29) }),
      province,
      city,
      bio: bios[index % bios.length] ?? null,
      xp: Math.round(40 + standing * 9000),
      castleLevel: 1 + Math.floor(standing * 3.99),
      xpMinerLevel: below(3),
      gemMinerLevel: below(3),
      hasCompletedAppTutorial: true,
      bot: {
        difficulty: difficulties[below(difficulties.length)] ?? 'medium',
        excludedGames: [],
        scoreMultiplier: defaultBotScoreMultiplier,
        realName,
      },
    });
    for (const { id: gameId } of games) {
      if (random() < 0.4) continue;
      const score = Math.round(standing * 1500 * random());
      store.gameScores.put({ id: scoreKey(userId, gameId), userId, gameId, score });
      const createdAt = new Date(now() - random() * 10 * dayMs).toISOString();
      addResult(store, { userId, gameId, score: 10 + 5 * below(5), outcome: 'won', createdAt });
    }
  }

  store.change(() => {
    for (const [index, person] of people.entries()) createBot(index, person);
  });
}
