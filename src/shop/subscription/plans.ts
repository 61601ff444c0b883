export interface SubscriptionPlan {
  id: number;
  days: number;
  productKey?: string;
  /** Display text only: the server's order determines the amount. */
  price: string;
}

export const subscriptionPlans: readonly SubscriptionPlan[] = [
  { id: 1, days: 30, productKey: 'sub_30', price: '45,000 تومان' },
  { id: 2, days: 90, productKey: 'sub_90', price: '80,000 تومان' },
  { id: 3, days: 180, productKey: 'sub_180', price: '120,000 تومان' },
];

/** The shop shows all its prices without the thousands. */
export const shopSubscriptionPlans: readonly SubscriptionPlan[] = subscriptionPlans.map((plan) => ({
  ...plan,
  price: plan.price.replace(',000', ''),
}));

export const vipBenefits = [
  'امتیازات گرفته‌شده ۲ برابر می‌شود',
  'بازی بدون محدودیت روزانه',
  'امکان وویس چت در بازی',
  'فریم دور آواتار اختصاصی',
  'امکان ساخت روم شخصی',
  'امکان بازی کردن بازی‌های VIP',
] as const;

/** Splits a duration into days, hours and minutes. */
export function splitDuration(seconds: number) {
  const whole = Number.isFinite(seconds) ? Math.max(0, Math.floor(seconds)) : 0;
  return {
    days: Math.floor(whole / 86_400),
    hours: Math.floor((whole % 86_400) / 3600),
    minutes: Math.floor((whole % 3600) / 60),
  };
}
