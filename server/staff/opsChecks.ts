/*
 * Builds the list of checks that tells staff how the server is set up and whether it is running
 * short of anything. Some rows come from the options and stored settings, others from the database
 * file, the recent sign-in codes and the usage that the caller has measured. Each row has a status
 * of ok, warn or bad, and a hint where there is something to explain. The checks only report: they
 * change nothing.
 */
import { constants } from 'node:fs';
import { access } from 'node:fs/promises';
import type { OpsCheck, SystemMetrics } from '#rules/records/staffServer.ts';
import packageFile from '../../package.json' with { type: 'json' };
import { countRecentCodes } from '../auth/codes.ts';
import { readAiSettings } from '../bots/aiSettings.ts';
import type { ServerContext } from '../context.ts';
import { defaultCodesPerHour } from '../options.ts';
import { readSettings } from '../settings.ts';
import { databasePath } from '../store.ts';
import { describeTrouble } from '../trouble.ts';

type Usage = Pick<SystemMetrics, 'disk' | 'memory'>;

/** Percent in use from which a resource is a warning, and a problem. */
const fullness = { warn: 80, bad: 92 };

function checkUsage(key: string, label: string, hint: string, usedPercent: number): OpsCheck {
  // Both limits are inclusive and use the unrounded number: 80 is a warning and 92 a problem,
  // while 79.96 is shown as 80.0% and still ok.
  const status = usedPercent >= fullness.bad ? 'bad' : usedPercent >= fullness.warn ? 'warn' : 'ok';
  return {
    key,
    label,
    status,
    hint: status === 'ok' ? undefined : hint,
    value: `${usedPercent.toFixed(1)}%`,
  };
}

async function checkDatabase(dataFolder: string): Promise<OpsCheck> {
  const path = databasePath(dataFolder);
  const check = { key: 'database', label: 'پایگاه داده' };
  try {
    // A missing file fails here just like one that is read-only. Both become a row, so the other
    // checks are still reported.
    await access(path, constants.W_OK);
    return { ...check, status: 'ok', value: path };
  } catch {
    return { ...check, status: 'bad', hint: 'فایل پایگاه داده نوشتنی نیست.', value: path };
  }
}

function checkRelease({ store }: ServerContext): OpsCheck {
  const { softUpdateEnabled, version } = readSettings(store);
  // Only equality counts, so an announced version that is newer than the package differs as much
  // as an older one. The soft update setting then decides between a warning and a problem.
  const isCurrent = version === packageFile.version;
  return {
    key: 'release',
    label: 'نسخهٔ اعلام‌شده',
    status: isCurrent ? 'ok' : softUpdateEnabled ? 'warn' : 'bad',
    hint: isCurrent
      ? undefined
      : 'با نسخهٔ این سرور برابر نیست؛ کسانی که صفحه را از همین سرور می‌گیرند دیالوگ بروزرسانی را می‌بینند.',
    value: isCurrent ? version : `${version} ≠ ${packageFile.version}`,
  };
}

/** Nobody is refused for the total: that would let one attacker lock everybody out. */
function checkCodes({ now, options, store }: ServerContext): OpsCheck {
  const sent = countRecentCodes(store, now());
  // Reaching the limit is enough. A limit of 0 in the options is kept, as only a missing one falls
  // back to the default.
  const isMany = sent >= (options.codesPerHour ?? defaultCodesPerHour);
  return {
    key: 'sign-in-codes',
    label: 'کدهای ورود در یک ساعت گذشته',
    status: isMany ? 'bad' : 'ok',
    hint: isMany ? 'بیش از اندازهٔ معمول است؛ شاید کسی عمداً هزینهٔ پیامک می‌تراشد.' : undefined,
    value: String(sent),
  };
}

/**
 * The keys are the values of `outside.codesArrive`, so a new way of delivery needs an entry here.
 */
const textMessageChecks = {
  phone: { status: 'ok' },
  terminal: { status: 'warn', hint: 'کدهای ورود به‌جای پیامک در ترمینال سرور چاپ می‌شوند.' },
  nowhere: { status: 'bad', hint: 'سرویس پیامک وصل نیست و کد ورود به کسی نمی‌رسد.' },
} as const;

/** What staff should know of how this server is set up. Values say whether a secret is set, never what it is. */
export async function checkOperation(context: ServerContext, { disk, memory }: Usage): Promise<OpsCheck[]> {
  const { options, outside, store } = context;
  const { isProduction } = options;
  // A missing key matters only while the automatic chat is on. When it is off, the row is ok
  // although its value says that no key is set.
  const ai = readAiSettings(store);
  const trouble = describeTrouble(options.trouble);
  const checks: OpsCheck[] = [
    {
      key: 'environment',
      label: 'حالت اجرا',
      status: isProduction ? 'ok' : 'warn',
      hint: isProduction ? undefined : 'برای کاربران واقعی، سرور را با NODE_ENV=production اجرا کنید.',
      value: isProduction ? 'production' : 'development',
    },
    {
      key: 'text-messages',
      label: 'پیامک کد ورود',
      value: outside.codesArrive,
      ...textMessageChecks[outside.codesArrive],
    },
    {
      key: 'payments',
      label: 'درگاه پرداخت',
      status: outside.hasTestGateway ? 'warn' : 'bad',
      hint: outside.hasTestGateway
        ? 'درگاه آزمایشی است و پولی جابه‌جا نمی‌شود.'
        : 'درگاه پرداخت وصل نیست و هیچ پرداختی پذیرفته نمی‌شود.',
      value: outside.hasTestGateway ? 'test' : 'none',
    },
    {
      key: 'ai-key',
      label: 'کلید هوش مصنوعی',
      status: ai.enabled && !ai.apiKey ? 'warn' : 'ok',
      hint: ai.enabled && !ai.apiKey ? 'چت خودکار روشن است، ولی کلیدی ذخیره نشده.' : undefined,
      value: ai.apiKey ? 'تنظیم شده' : 'تنظیم نشده',
    },
    checkRelease(context),
    checkCodes(context),
    await checkDatabase(options.dataFolder),
    checkUsage('memory', 'حافظهٔ رم', 'رم رو به پایان است.', memory.usedPercent),
  ];
  // The disk is undefined when it could not be measured; the row is then left out instead of
  // showing a false 0%.
  if (disk) checks.push(checkUsage('disk', 'فضای دیسک', 'دیسک رو به پر شدن است.', disk.usedPercent));
  if (trouble) {
    checks.push({
      key: 'trouble',
      label: 'اختلال آزمایشی',
      status: 'bad',
      hint: 'سرور با گزینهٔ --trouble اجرا شده و عمداً کُند یا خراب پاسخ می‌دهد.',
      value: trouble,
    });
  }
  return checks;
}
