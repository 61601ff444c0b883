/**
 * Lists the kinds of load with what one user or match costs in memory and processor time, and the
 * limits put on the result. The estimator divides the server's budgets by these costs, so raising
 * a cost lowers the count. The first cost of a pair leads to the upper end of the range and the
 * second to the lower end. Texts are shown to staff as written, except for the "…" entry, which is
 * replaced.
 */
interface Scenario {
  /**
   * The estimator compares this with 'voice_relay' to convert people into rooms, so renaming that
   * id would turn the conversion off. Ids also serve as list keys and must differ.
   */
  id: string;
  title: string;
  description: string;
  unit: string;
  /** MB for one user: least and most. */
  memoryCost: [number, number];
  /** Share of the processor budget, for one user or for one match of two. */
  cpuCost: [number, number];
  /**
   * When set, the processor cost covers both players of a match; the memory cost is still per
   * player.
   */
  isPerMatch?: boolean;
  /**
   * Lowest count ever given, however small the server. For voice it applies to people before they
   * are converted into rooms: 16 becomes 9 seated, and so 1 room.
   */
  floor: number;
  cap: number;
  /** Shrinks the upper end. */
  factor: number;
  /**
   * Only an entry that is exactly "…" is replaced. The texts are also list keys, so they must
   * differ within a scenario.
   */
  assumptions: string[];
}

const people = 'نفر همزمان';
const players = 'بازیکن همزمان';

/** Kinds of load, from the lightest to the heaviest. "…" stands for a computed assumption. */
export const capacityScenarios: readonly Scenario[] = [
  {
    id: 'home_idle',
    title: 'فقط صفحه اصلی / آنلاین بیکار',
    description: 'کاربر لاگین است، Socket وصل است، بازی نمی‌کند (چت/لابی سبک).',
    unit: people,
    memoryCost: [0.9, 1.8],
    cpuCost: [0.00035, 0.0009],
    floor: 50,
    cap: 50_000,
    factor: 0.8,
    assumptions: ['~1-2 MB RAM per connection', 'almost no game tick'],
  },
  {
    id: 'lobby',
    title: 'مرور لابی و لیست اتاق‌ها',
    description: 'پولینگ HTTP + Socket لابی، هنوز داخل مچ نیست.',
    unit: people,
    memoryCost: [1.6, 3.2],
    cpuCost: [0.0008, 0.002],
    floor: 30,
    cap: 40_000,
    factor: 0.8,
    assumptions: ['lobby traffic > home', 'no game engine'],
  },
  {
    id: 'turn_light',
    title: 'بازی نوبتی سبک (دوز / شطرنج‌مانند)',
    description: 'اکشن کم‌تکرار، state کوچک، بدون تیک ثابت سرور.',
    unit: players,
    memoryCost: [3, 6],
    cpuCost: [0.002, 0.006],
    floor: 20,
    cap: 20_000,
    factor: 0.75,
    assumptions: ['2 players / match', 'CPU only on each move'],
  },
  {
    id: 'football',
    title: 'فوتبال (همه وسط مچ فوتبال)',
    description: 'نوبتی (sequential) — بدون tick ثابت سرور. CPU فقط هنگام شوت/اکشن؛ بین نوبت‌ها تقریباً بیکار.',
    unit: players,
    memoryCost: [4, 7.5],
    cpuCost: [0.003, 0.008],
    floor: 16,
    cap: 15_000,
    factor: 0.75,
    assumptions: ['turn-based, not realtime tick', '2 players / match', '…', 'voice not included'],
  },
  {
    id: 'rt_10hz_light',
    title: 'ریل‌تایم 10Hz — فقط حرکت X/Y/Z + شلیک',
    description: 'تیک سرور 10 بار در ثانیه، اسنپ‌شات سبک، بدون ویس و بدون فیزیک سنگین.',
    unit: players,
    memoryCost: [5, 9],
    cpuCost: [0.012, 0.028],
    isPerMatch: true,
    floor: 4,
    cap: 4000,
    factor: 0.75,
    assumptions: ['2 players / match', '…', 'about half of estimated 20Hz realtime load'],
  },
  {
    id: 'rt_20hz_arena',
    title: 'ریل‌تایم 20Hz دونفره',
    description: 'شبیه‌سازی و ارسال اسنپ‌شات با نرخ ۲۰ بار در ثانیه.',
    unit: players,
    memoryCost: [6, 11],
    cpuCost: [0.022, 0.05],
    isPerMatch: true,
    floor: 2,
    cap: 3000,
    factor: 0.7,
    assumptions: ['2 players / match', 'voice not included'],
  },
  {
    id: 'voice_relay',
    title: 'اتاق ویس (PTT، میانگین ۸ نفر)',
    description:
      'صدا همتابه‌همتا است و از این سرور رد نمی‌شود. عدد زیر تعداد اتاق است، با فرض بازی+لابی روی همین ماشین — نه تعداد گویندهٔ همزمان.',
    unit: 'اتاق ۸ نفره همزمان',
    memoryCost: [3.5, 7],
    cpuCost: [0.0025, 0.007],
    floor: 16,
    cap: 8000,
    factor: 0.7,
    assumptions: ['…', '~1 speaker / room', 'media is P2P', 'mixed with lobby/game load'],
  },
];
