export function ProfilePage() {
  return (
    <section dir="rtl" className="m-4 rounded-3xl bg-night/80 p-6 text-center text-white">
      <h1 className="text-2xl font-bold">پروفایل</h1>
      <p className="mt-2 opacity-80">این بخش به‌زودی آماده می‌شود.</p>
    </section>
  );
}
