import { useServerNow } from '#core/match/useServerNow.ts';
import { mediaUrl } from '#media/mediaUrl.ts';
import { useSubscriptionStatus } from '#people/subscription.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { PresetText } from '#ui/text/PresetText.tsx';
import { formatRemainingTime } from './remainingTime.ts';

const pictureUrl = mediaUrl('src/assets/shop/subscription.webp');

interface SubscriptionBannerProps {
  disabled: boolean;
  onBuy: () => void;
}

export function SubscriptionBanner({ disabled, onBuy }: SubscriptionBannerProps) {
  const status = useSubscriptionStatus({ refetchInterval: 1000, refetchIntervalInBackground: true });
  const isActive = status?.active === true;
  const now = useServerNow();
  const endsAt = isActive && status.expiresAt ? Date.parse(status.expiresAt) : now;

  return (
    <section className="subscription-banner">
      <AssetImage src={pictureUrl} draggable={false} className="absolute inset-0 size-full object-cover" />
      <div className="relative text-center text-white">
        <PresetText
          preset="outlinedWhite"
          className={`block text-lg leading-6 ${isActive ? 'text-[#a8ff9e]!' : 'text-[#ffb0a8]!'}`}
        >
          {isActive ? 'اشتراک دارید' : 'اشتراک ندارید'}
        </PresetText>
        <span className="block text-[11px] leading-4 font-bold">زمان باقی‌مانده:</span>
        <bdi className="block text-sm leading-5 font-extrabold">
          {formatRemainingTime((endsAt - now) / 1000)}
        </bdi>
      </div>
      <Button3D
        text="خرید اشتراک"
        color="blue"
        height="40px"
        className="relative!"
        textClassName="text-base"
        disabled={disabled}
        onClick={onBuy}
      />
    </section>
  );
}
