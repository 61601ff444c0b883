/*
 * Shows the player's own invite code as selectable text, with a button that copies it and reports
 * the outcome in a toast.
 */
import { copyToClipboard } from '#core/copyToClipboard.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';

export function OwnInviteCode({ code }: { code: string }) {
  // The awaited result decides between the two toasts, so success is reported only after the copy
  // has finished; the code can still be selected by hand.
  const copy = async () => {
    if (await copyToClipboard(code)) showToast('کد دعوت کپی شد', 'success');
    else showToast('کپی انجام نشد', 'error');
  };
  return (
    <section className="flex items-center gap-3 rounded-2xl border-2 border-dashed border-[#2b86e8]/60 bg-[#e4f3ff] py-2.5 ps-3.5 pe-2.5">
      <span className="min-w-0 flex-1">
        <span className="block text-sm font-extrabold text-ink/70">کد دعوت شما</span>
        <bdi
          dir="ltr"
          className="block text-end text-2xl leading-8 font-extrabold tracking-wider select-text"
        >
          {code}
        </bdi>
      </span>
      <Button3D text="کپی کد" color="blue" height="40px" onClick={copy} />
    </section>
  );
}
