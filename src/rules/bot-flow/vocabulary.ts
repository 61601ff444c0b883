/*
 * Holds the fixed words of bot flows: node kinds, outputs, match modes, commands, profile tokens
 * and conditions, with Persian labels for those that are shown. The types come from the flow
 * records, and the compiler checks these tables against them. The records keyed by a type must
 * cover all its values, while the plain lists are only checked for values that do not exist. The
 * validator takes node labels from here for its messages.
 */
import type {
  BotCommand,
  FlowCondition,
  FlowHandle,
  FlowMatchMode,
  FlowNodeKind,
} from '../records/botFlow.ts';

export type NodeCategory = 'trigger' | 'control' | 'action' | 'info';

interface NodeDescriptor {
  /**
   * Also quoted in messages of the flow validator, so a new label changes those as well.
   */
  label: string;
  /**
   * Not derivable from the prefix of the kind: `trigger.skipMessage` belongs to `control`.
   */
  category: NodeCategory;
  description: string;
}

/** In the order in which lists show the kinds. */
export const nodeDescriptors: Record<FlowNodeKind, NodeDescriptor> = {
  'trigger.message': {
    label: 'پیام',
    category: 'trigger',
    description: 'وقتی پیام انسان با الگو مچ شود (شامل / دقیق / تشخیص هوش مصنوعی)',
  },
  'trigger.skipMessage': {
    label: 'اگر این پیام بود اجرا نشه',
    category: 'control',
    description: 'به همان زنجیره وصل شود؛ اول چک می‌شود و اگر مچ شود نودهای بعد مثل صبر اجرا نمی‌شوند',
  },
  'trigger.join': {
    label: 'ورود ربات',
    category: 'trigger',
    description: 'فقط همان یک‌بار که ربات وارد روم شد؛ با شروع بازی تکرار نمی‌شود',
  },
  'trigger.insult': { label: 'توهین', category: 'trigger', description: 'وقتی پیام انسان توهین باشد' },
  'action.say': { label: 'بگو', category: 'action', description: 'ارسال متن در چت' },
  'action.command': {
    label: 'دستور',
    category: 'action',
    description: 'leave / ready / start / report / none (سکوت — هیچ جوابی نده)',
  },
  'action.wait': { label: 'صبر', category: 'action', description: 'منتظر ماندن به ثانیه' },
  'action.random': {
    label: 'تصادفی متنی (قدیمی)',
    category: 'action',
    description: 'یکی از متن‌ها را بگوید',
  },
  'action.ai': { label: 'هوش مصنوعی', category: 'action', description: 'جواب با LLM و راهنما' },
  'info.ai': {
    label: 'اطلاعات هوش مصنوعی',
    category: 'info',
    description: 'اطلاعات تکمیلی برای پاسخ‌های هوش مصنوعی',
  },
  'action.stop': {
    label: 'END',
    category: 'action',
    description: 'سکوت ربات در اتاق، مگر با تریگر «فقط وقتی خطاب به من باشد»',
  },
  'control.if': { label: 'اگر', category: 'control', description: 'شاخه بله / خیر' },
  'control.random': {
    label: 'تصادفی',
    category: 'control',
    description: 'انتخاب یکی از مقصدهای متصل به رندوم',
  },
  'control.loop': { label: 'حلقه', category: 'control', description: 'تکرار زنجیره بعد با فاصله' },
};

/**
 * The cast is needed because `Object.keys` returns plain strings. The keys keep the order in which
 * they are written above, so moving an entry there also moves it here.
 */
export const flowNodeKinds = Object.keys(nodeDescriptors) as FlowNodeKind[];

/**
 * `satisfies` refuses an unknown handle but does not notice one that is left out, so a new handle
 * must be added here by hand. The same holds for the other lists of this form.
 */
export const flowHandles = ['out', 'yes', 'no', 'random'] as const satisfies FlowHandle[];

/**
 * The order differs from that of the labels below, which is the one for display.
 */
export const matchModes = ['exact', 'contains', 'ai', 'regex'] as const satisfies FlowMatchMode[];

/** In the order in which lists show the modes. */
export const matchModeLabels: Record<FlowMatchMode, string> = {
  contains: 'شامل',
  exact: 'دقیق',
  ai: 'تشخیص هوش مصنوعی',
  regex: 'عبارت منظم',
};

export const botCommands = [
  'leave',
  'ready',
  'start',
  'report',
  'accept-all-friends',
  'none',
] as const satisfies BotCommand[];

/** Stand for the bot's own profile in texts that it says and in instructions for the model. */
export const profileTokens = [
  { token: '/name-user', label: 'نام' },
  { token: '/age-user', label: 'سن' },
  { token: '/province-user', label: 'استان' },
  { token: '/city-user', label: 'شهر' },
  { token: '/gender-user', label: 'جنسیت' },
  { token: '/bio-user', label: 'بیو' },
] as const;

/** Conditions that the editor offers; the others only stand in older documents. */
export const editorConditions = [
  'me.isOwner',
  'me.isReady',
  'me.isMale',
  'onlyMeNotReady',
  'senderIsOwner',
  'humanCount>=n',
  'noMessageSince',
] as const satisfies FlowCondition[];

/**
 * The seven conditions of the editor plus five more, twelve in all. One that is added to the
 * editor's list gets in here by itself; one that is taken out of it must be added here to stay in
 * this list.
 */
export const flowConditions = [
  ...editorConditions,
  'allHumansReady',
  'inMatch',
  'insult',
  'mentionsMe',
  'messageMatches',
] as const satisfies FlowCondition[];

/**
 * Covers the conditions that the editor does not offer too, because the record needs a label for
 * each value of the type.
 */
export const conditionLabels: Record<FlowCondition, string> = {
  'me.isOwner': 'من صاحب اتاق هستم',
  'me.isReady': 'من آماده‌ام',
  'me.isMale': 'جنسیت من مرد است',
  onlyMeNotReady: 'فقط من آماده‌ام نیستم',
  allHumansReady: 'همه انسان‌ها آماده‌اند',
  senderIsOwner: 'فرستنده صاحب اتاق است',
  inMatch: 'داخل بازی هستیم',
  'humanCount>=n': 'تعداد انسان ≥ n',
  noMessageSince: 'هیچ پیام انسانی از N ثانیه پیش',
  insult: 'پیام فعلی توهین است',
  mentionsMe: 'اسم من در پیام است',
  messageMatches: 'پیام با الگو مچ می‌شود',
};
