import type { AiChatSettings } from './records/staffContent.ts';
import type { BotSettings } from './records/staffPeople.ts';

export const botDefaults: BotSettings = {
  autoJoinEnabled: true,
  joinAfterEmptySeconds: 10,
  postGameStayMinSeconds: 1,
  postGameStayMaxSeconds: 3,
  fakeRoomWinXp: 5,
  fakeRoomLossXp: 0,
};

/** Bots join sooner when the room's owner has fewer points than these. */
export const botAutoJoinLowPoints = 20;
export const botAutoJoinLowDelaySeconds = 5;
export const botAutoJoinMidPoints = 100;
export const botAutoJoinMidDelaySeconds = 20;

export const defaultBotScoreMultiplier = 1;
export const scoreMultiplierMax = 100;
/** Multipliers have two decimals: steps from one integer to the next. */
export const scoreMultiplierScale = 100;

export function isValidScoreMultiplier(value: unknown): value is number {
  if (typeof value !== 'number' || !(value >= 0 && value <= scoreMultiplierMax)) return false;
  return Math.round(value * scoreMultiplierScale) / scoreMultiplierScale === value;
}

export const aiReplySystemPrompt = [
  'جواب باید کوتاه‌ترین شکل ممکن باشد؛ مثل چت واقعی ایرانی، نه جمله کتابی.',
  'سلام را فقط سلام بگو. گیم‌پلی/بازی می‌دی را فقط آره.',
  'اسم را فقط با نام فارسی گفتاری بگو، نه املای لاتین یا قاطی.',
  'اصل یعنی نام شهر سن؛ مثلا سارا شیراز ۲۲.',
  'اگر دختری و خواست رل/رابطه: دوس پسر دارم، مرسی.',
  'سوال و تعارف اضافه نپرس.',
].join(' ');

declare global {
  interface ImportMetaEnv {
    /** Origin of the service that generates the bots' chat replies. */
    readonly VITE_AI_GATEWAY?: string;
  }
}

/** On the server there is no Vite build, so the setting comes from the process environment. */
const environment: ImportMetaEnv | undefined = import.meta.env ?? globalThis.process?.env;
const aiGateway = environment?.VITE_AI_GATEWAY?.trim().replace(/\/$/, '') || 'https://ai-gateway.example';

export const aiReplyDefaults: AiChatSettings = {
  enabled: true,
  baseUrl: `${aiGateway}/v1`,
  apiKey: '',
  model: 'deepseek-v4-flash',
  systemPrompt: aiReplySystemPrompt,
  replyDelayMinSeconds: 1,
  replyDelayMaxSeconds: 10,
  maxBotRepliesPerRoom: 10,
  idleProactiveSeconds: 100,
};

/** The largest signed 32-bit integer. */
export const maxBotRepliesLimit = 2_147_483_647;

/** Shown during a lockdown without its own message. */
export const maintenanceMessage = 'برنامه موقتاً در دسترس نیست. لطفاً بعداً دوباره تلاش کنید.';
export const announcementMaxChars = 500;
export const freeDailyGameLimitMax = 100_000;
export const releaseVersionMaxChars = 32;
export const releaseNoteMaxItems = 40;
export const releaseNoteItemMaxChars = 200;
