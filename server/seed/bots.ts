/*
 * Fills the store with bot players and later corrects their pictures. `seedBots` first saves all
 * pictures, then creates every user with scores and past wins in a single store change, so a
 * failed save leaves no bots. `renewFaces` works on bots that already exist: it finds the picture
 * meant for a bot by its full name and compares file contents to tell a seeded picture from a
 * chosen one. Both take the pairing of name and picture from `people`.
 */
import { createHash, randomUUID } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { defaultBotScoreMultiplier } from '#rules/administrativeDefaults.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import type { ServerContext } from '../context.ts';
import { createUser } from '../players/account.ts';
import { persianDateInTehran, writePersianDate } from '../players/persianDate.ts';
import { addResult } from '../players/results.ts';
import { scoreKey } from '../store/games.ts';
import { readFaces } from './faces.ts';

/**
 * Name, the name as spoken, province, city, number of the picture in `faces/`. Women and men alternate. An animal beside
 * a name of the Prophet's family, such as Ali or Zahra, would hurt many players.
 */
const people: [fullName: string, realName: string, province: string, city: string, face: number][] = [
  ['سارا', 'سارا', 'تهران', 'تهران', 7],
  ['Amir.R', 'امیر', 'تهران', 'شهریار', 18],
  ['نگار ✨', 'نگار', 'اصفهان', 'اصفهان', 38],
  ['رضا رضایی', 'رضا', 'خراسان رضوی', 'مشهد', 27],
  ['مهسا', 'مهسا', 'فارس', 'شیراز', 10],
  ['Arash', 'آرش', 'البرز', 'کرج', 6],
  ['هستی', 'هستی', 'گیلان', 'رشت', 19],
  ['محمد۷۷', 'محمد', 'آذربایجان شرقی', 'تبریز', 1],
  ['الناز', 'الناز', 'آذربایجان غربی', 'ارومیه', 29],
  ['پارسا', 'پارسا', 'مازندران', 'ساری', 4],
  ['زهرا', 'زهرا', 'قم', 'قم', 15],
  ['علی جی', 'علی', 'خوزستان', 'اهواز', 17],
  ['Yasi', 'یاسمن', 'مازندران', 'بابل', 2],
  ['سینا', 'سینا', 'همدان', 'همدان', 5],
  ['پریسا', 'پریسا', 'کرمان', 'کرمان', 12],
  ['مهدی شیرازی', 'مهدی', 'فارس', 'شیراز', 9],
  ['آیدا', 'آیدا', 'اردبیل', 'اردبیل', 24],
  ['حامد', 'حامد', 'یزد', 'یزد', 31],
  ['ملیکا', 'ملیکا', 'کرمانشاه', 'کرمانشاه', 14],
  ['Kian', 'کیان', 'تهران', 'پردیس', 32],
  ['شیما', 'شیما', 'لرستان', 'خرم‌آباد', 33],
  ['بهنام', 'بهنام', 'کردستان', 'سنندج', 35],
  ['ستاره', 'ستاره', 'سمنان', 'شاهرود', 28],
  ['دانیال', 'دانیال', 'گلستان', 'گرگان', 8],
  ['رها', 'رها', 'مرکزی', 'اراک', 34],
  ['فرهاد', 'فرهاد', 'قزوین', 'قزوین', 36],
  ['نازنین', 'نازنین', 'بوشهر', 'بوشهر', 22],
  ['عمو کامران', 'کامران', 'گیلان', 'لاهیجان', 13],
  ['مامان پری', 'پروانه', 'اصفهان', 'کاشان', 23],
  ['Robo Reza', 'رضا', 'زنجان', 'زنجان', 37],
  ['غزل', 'غزل', 'خراسان رضوی', 'نیشابور', 40],
  ['پویا', 'پویا', 'هرمزگان', 'بندرعباس', 21],
  ['ترانه', 'ترانه', 'هرمزگان', 'قشم', 11],
  ['Mani', 'مانی', 'هرمزگان', 'کیش', 30],
  ['باران', 'باران', 'مازندران', 'رامسر', 26],
  ['سهراب', 'سهراب', 'سیستان و بلوچستان', 'زاهدان', 20],
  ['لیلا', 'لیلا', 'ایلام', 'ایلام', 3],
  ['امید', 'امید', 'چهارمحال و بختیاری', 'شهرکرد', 25],
  ['عسل', 'عسل', 'آذربایجان شرقی', 'مراغه', 39],
  ['کوروش', 'کوروش', 'فارس', 'مرودشت', 16],
];

/**
 * Handed out in turn by index, so the ninth bot gets the first text again. Null leaves the bot
 * without a bio.
 */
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

/**
 * `medium` stands here twice, so about half of the bots get it and a quarter each get the other
 * two.
 */
const difficulties: BotDifficulty[] = ['easy', 'medium', 'medium', 'hard'];

const playedSlugs = ['tic_tac_toe', 'chess', 'quoridor', 'ludo', 'hokm_pasoor', 'football', 'billiards'];
const dayMs = 86_400_000;

/**
 * Builds the key under which `readFaces` is asked for a picture: 7 gives `face-07`, 18 gives
 * `face-18`.
 */
const faceName = (number: number) => `face-${String(number).padStart(2, '0')}`;

/** Creates bots of all levels, with pictures and past results, in one transaction. */
export async function seedBots({
  now,
  random,
  store,
  uploads,
}: Pick<ServerContext, 'now' | 'random' | 'store' | 'uploads'>) {
  // A whole number from 0 up to, but not including, `limit`.
  const below = (limit: number) => Math.floor(random() * limit);
  // A slug that the store does not know yields an empty list and so drops out.
  const games = playedSlugs.flatMap((slug) => store.games.first('slug', slug) ?? []);
  const faces = await readFaces();
  // Saving is asynchronous while the store change below runs synchronously, so the pictures have
  // to be finished beforehand. `Promise.all` keeps the order, so `portraits[index]` belongs to
  // `people[index]`.
  const portraits = await Promise.all(
    people.map(async ([, , , , number]) => {
      // The id is drawn before the user exists, because the upload is saved under it; `createBot`
      // then creates the user with the same id.
      const id = randomUUID();
      const face = faces.get(faceName(number));
      return { id, avatarUrl: face ? await uploads.save(face, 'image', 'avatar', id) : null };
    }),
  );

  // The index also decides the gender, even for women and odd for men, so a new entry in `people`
  // must keep the alternation.
  function createBot(index: number, [fullName, realName, province, city]: (typeof people)[number]) {
    // Squaring makes strong bots rare, and the one value drives xp, castle level and scores
    // together. A draw of 0.5 gives 0.25, hence 2290 xp and castle level 1; level 4 is the
    // highest, as the value stays below 1.
    const standing = random() ** 2;
    // Puts the birth year 16 to 39 years back: from 1400 it falls between 1361 and 1384. The day
    // drawn below ends at 29, a day that every Persian month has, even Esfand outside leap years.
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
      // Skips about four games in ten, so bots differ in what they have played.
      if (random() < 0.4) continue;
      // The standing caps the score: with 0.25 it is at most 375, and a draw of 0.5 makes it 188.
      const score = Math.round(standing * 1500 * random());
      store.gameScores.put({ id: scoreKey(userId, gameId), userId, gameId, score });
      // Spreads the wins over the last ten days. Each one brings 10 to 30 points in steps of five,
      // independent of the game score above.
      const createdAt = new Date(now() - random() * 10 * dayMs).toISOString();
      addResult(store, { userId, gameId, score: 10 + 5 * below(5), outcome: 'won', createdAt });
    }
  }

  store.change(() => {
    for (const [index, person] of people.entries()) createBot(index, person);
  });
}

const hashOf = (picture: Buffer) => createHash('sha256').update(picture).digest('hex');

/** Pictures that bots had in earlier versions and that no longer exist, of animals whose names are insults. */
const formerFaces = [
  'b61124e14cabf26e4b6446cbd2416b7c1f9183e19a2bc821934825519a06df40',
  '572449bb6d7fc445950b7da5c3106a851af44ac75126379ae4848030b836d1b6',
  'a59e016d7f39ea0b4c251deb900213d6f79316a675ac70470710726700a9a62c',
  '8fdb5fc235269e35f4352da2ad9e655711a6889227ec64a65586f747f66b5910',
  'a8891f0210e77fd868853fb73e43da32e4dd7c4f469254b3f10bdc1f92922f22',
];

/**
 * Earlier versions paired the bots' names and pictures differently. Changes only bots that still have one of the pictures
 * they were created with. Its file stays, as stored matches show it.
 */
export async function renewFaces({ store, uploads }: Pick<ServerContext, 'store' | 'uploads'>) {
  const faces = await readFaces();
  // Holds the hashes of current and former pictures alike. A picture outside this set was not
  // seeded and must not be replaced.
  const seeded = new Set([...formerFaces, ...[...faces.values()].map(hashOf)]);
  // The full name is the key, so names in `people` must stay unique, and a bot renamed to
  // something else is no longer found.
  const numbers = new Map(people.map(([fullName, , , , number]) => [fullName, number]));
  for (const bot of store.users.find('role', 'bot')) {
    // Numbers in `people` start at 1, so 0 belongs to nobody there.
    const face = faces.get(faceName(numbers.get(bot.fullName) ?? 0));
    const upload = uploads.find(bot.avatarUrl ?? '');
    if (!face || !upload) continue;
    // A file that cannot be read counts as unknown, and the bot keeps its picture, while the loop
    // goes on with the others.
    const shown = await readFile(uploads.fileOf(upload)).catch(() => null);
    // Leaves out bots that already show the right picture, so a repeated run saves nothing new for
    // them, and bots whose picture is not a seeded one.
    if (!shown || shown.equals(face) || !seeded.has(hashOf(shown))) continue;
    // Saved before the user changes: if this fails, the bot still points to its old picture, and
    // bots handled earlier keep their new ones.
    const avatarUrl = await uploads.save(face, 'image', 'avatar', bot.id);
    store.users.put({ ...bot, avatarUrl });
  }
}
