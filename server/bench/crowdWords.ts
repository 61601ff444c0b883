/** Accounts of the benches that can sign in. */
export const crowdPhones = { admin: '+989120000001', observer: '+989120000002', player: '+989120000003' };

/**
 * createPeople moves to the next family name after every four players, so these twelve and the
 * eight family names give 96 different pairs before one repeats.
 */
export const names = [
  'سارا',
  'رضا',
  'نگار',
  'امیر',
  'مهسا',
  'Arash',
  'هستی',
  'محمد',
  'الناز',
  'Kian',
  'پریسا',
  'علی',
];
export const families = ['رضایی', 'احمدی', 'کریمی', 'موسوی', 'حسینی', 'نوری', 'رحیمی', ''];
export const places = [
  ['تهران', 'تهران'],
  ['اصفهان', 'کاشان'],
  ['فارس', 'شیراز'],
] as const;
export const texts = [
  'سلام!',
  'میای یه دست بازی کنیم؟',
  'آره، الان میام',
  'عجب بازی‌ای بود 😄',
  'فردا هم هستی؟',
  'آفرین 👏',
];
export const reportReasons = ['توهین در چت', 'تقلب', 'مزاحمت'];
export const supportQuestion = 'سلام، جم‌هایم نرسیده';

/** The item of a list that belongs to a running number. */
export const nth = <T>(list: readonly [T, ...T[]] | readonly T[], index: number): T => {
  // Wraps round, so any whole number from 0 up will do: of 12 names, index 14 gives the third.
  const item = list[index % list.length];
  // The remainder by a length of 0 is NaN, which finds nothing. A null item passes, as with bots
  // that have no picture.
  if (item === undefined) throw new Error('The list is empty.');
  return item;
};
export const iso = (time: number) => new Date(time).toISOString();
