/*
 * Shows whether the user has a subscription and how much time is left, beside a button to buy one.
 * The status is queried only while the shop's path is current, and the countdown then runs locally
 * on the server-based clock. Once that clock passes the end of a subscription still reported as
 * active, the query repeats until the answer changes.
 */
import { useLocation } from 'react-router';
import { getServerNow } from '#core/match/clock.ts';
import { useServerNow } from '#core/match/useServerNow.ts';
import { mediaUrl } from '#media/mediaUrl.ts';
import { useSubscriptionStatus } from '#people/subscription.ts';
import type { SubscriptionStatus } from '#rules/records/shop.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { PresetText } from '#ui/text/PresetText.tsx';
import { formatRemainingTime } from './remainingTime.ts';

const pictureUrl = mediaUrl('src/assets/shop/subscription.webp');

/**
 * True only in the gap where the end has passed but the last answer still says active. A missing
 * end date counts as not over, and so does one that can't be parsed, since comparing NaN gives
 * false.
 */
const isOver = ({ active, expiresAt }: SubscriptionStatus) =>
  active && expiresAt !== null && Date.parse(expiresAt) <= getServerNow();

interface SubscriptionBannerProps {
  disabled: boolean;
  onBuy: () => void;
}

export function SubscriptionBanner({ disabled, onBuy }: SubscriptionBannerProps) {
  // The pager keeps the shop mounted beside its other pages.
  const isShown = useLocation().pathname === '/shop';
  // The result is false, meaning no polling, before the first answer and as long as time remains;
  // afterwards it is 1000 milliseconds.
  const status = useSubscriptionStatus({
    enabled: isShown,
    // Until the server, whose clock may be a little behind, has ended it, too.
    refetchInterval: ({ state: { data } }) => data !== undefined && isOver(data) && 1000,
  });
  const isActive = status?.active === true;
  const now = useServerNow();
  // Without an active subscription or an end date, the end equals now. The difference is then 0,
  // which is displayed as a dash.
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
