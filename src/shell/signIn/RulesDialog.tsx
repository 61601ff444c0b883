/*
 * Shows the rules of the app in a dialog, one titled section for each entry of a fixed list.
 */
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';

/**
 * The order here is the order on the screen. The numbers are part of the titles, so inserting or
 * moving an entry means renumbering by hand. The titles also serve as React keys and must
 * therefore differ from each other.
 */
const rulesSections = [
  {
    title: '1. پذیرش قوانین',
    body: 'با ورود یا ثبت‌نام در نوارو، این قوانین را می‌پذیرید. اگر با آن‌ها موافق نیستید، لطفاً از برنامه استفاده نکنید.',
  },
  {
    title: '2. حساب کاربری',
    body: 'حفظ امنیت حساب بر عهدهٔ خود شماست. استفاده از حساب دیگران، ساخت حساب جعلی و هرگونه سوءاستفاده از سیستم ممنوع است.',
  },
  {
    title: '3. رفتار در بازی و چت',
    body: 'احترام به بازیکنان دیگر الزامی است. توهین، آزار، تبلیغات مزاحم، محتوای نامناسب، تقلب و هرگونه نقض قوانین بازی ممنوع است.',
  },
  {
    title: '4. گزارش تخلف',
    body: 'رفتار نامناسب را از بخش گزارش به ما خبر دهید. تیم پشتیبانی گزارش‌ها را بررسی و در صورت نیاز اقدام می‌کند.',
  },
  {
    title: '5. محتوا و مالکیت',
    body: 'همهٔ حقوق نوارو، از جمله طراحی، نشان، بازی‌ها و محتوای آن، متعلق به صاحب آن است. استفادهٔ تجاری بدون اجازهٔ کتبی مجاز نیست.',
  },
  {
    title: '6. تغییر قوانین',
    body: 'این قوانین ممکن است به‌روز شوند. ادامهٔ استفاده از برنامه پس از هر تغییر، به معنی پذیرش نسخهٔ جدید است.',
  },
];

interface RulesDialogProps {
  open: boolean;
  /**
   * No open state is kept here, so the caller has to set `open` to false in response.
   */
  onClose: () => void;
}

/**
 * `PhoneStep` takes this export by name from the dynamically imported module.
 */
export function RulesDialog({ open, onClose }: RulesDialogProps) {
  return (
    <AppDialog open={open} onClose={onClose} avatarType={1} title="قوانین نوارو" layer="question">
      {rulesSections.map(({ title, body }) => (
        <section key={title} className="mb-4 text-start last:mb-0">
          <h3 className="mb-1 font-extrabold">{title}</h3>
          <p className="text-sm leading-7 text-ink/80">{body}</p>
        </section>
      ))}
    </AppDialog>
  );
}
