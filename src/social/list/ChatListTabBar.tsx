/*
 * Draws the two tabs of the chat list and a banner with the active tab's label as the page
 * heading. Which tab is active is kept by the parent: a click only reports the key through
 * `onChange`, and the new look arrives with the next `activeTab`. Tabs, heading and the
 * `ChatListTab` type all come from `chatListTabs`.
 */
import { playClickSound } from '#ui/buttons/clickSound.ts';
import { sinkWhilePressed } from '#ui/buttons/press.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { PresetText } from '#ui/text/PresetText.tsx';
import { activeTabUrl, inactiveTabUrl, tabBannerUrl } from '../pictures.ts';

/**
 * `as const` keeps the keys as literals, without which `ChatListTab` would widen to `string`.
 */
export const chatListTabs = [
  { key: 'friends', label: 'پیام‌ها' },
  { key: 'requests', label: 'درخواست‌ها' },
] as const;

/**
 * Resolves to `'friends' | 'requests'` and grows with a new key added to the array.
 */
export type ChatListTab = (typeof chatListTabs)[number]['key'];

interface ChatListTabBarProps {
  activeTab: ChatListTab;
  onChange: (tab: ChatListTab) => void;
  /** Received friend requests that await an answer. */
  requestsCount: number;
}

/**
 * Only the requests tab gets a count; the other is passed 0, which hides the badge.
 */
export function ChatListTabBar({ activeTab, onChange, requestsCount }: ChatListTabBarProps) {
  return (
    <div className="shrink-0">
      <div role="tablist" className="flex gap-2">
        {chatListTabs.map(({ key, label }) => (
          <ChatListTabButton
            key={key}
            label={label}
            isActive={key === activeTab}
            badgeCount={key === 'requests' ? requestsCount : 0}
            onClick={() => onChange(key)}
          />
        ))}
      </div>
      <div className="relative mt-1.5">
        <AssetImage src={tabBannerUrl} draggable={false} className="w-full" />
        <PresetText
          as="h1"
          preset="outlinedWhite"
          className="absolute inset-x-0 top-[42%] -translate-y-1/2 text-center text-xl leading-7"
        >
          {chatListTabs.find(({ key }) => key === activeTab)?.label}
        </PresetText>
      </div>
    </div>
  );
}

interface ChatListTabButtonProps {
  label: string;
  isActive: boolean;
  onClick: () => void;
  badgeCount?: number;
}

/**
 * The badge needs a count above 0, so leaving `badgeCount` out draws none. `aria-selected` tells
 * assistive technology what the picture and the opacity show to the eye.
 */
function ChatListTabButton({ label, isActive, onClick, badgeCount = 0 }: ChatListTabButtonProps) {
  return (
    <button
      type="button"
      role="tab"
      aria-selected={isActive}
      className="press relative min-w-0 flex-1"
      onPointerDown={sinkWhilePressed}
      onClick={() => {
        playClickSound();
        onClick();
      }}
    >
      <AssetImage src={isActive ? activeTabUrl : inactiveTabUrl} draggable={false} className="w-full" />
      <PresetText
        preset="outlinedWhite"
        className={joinClasses(
          'absolute inset-x-0 top-[45%] -translate-y-1/2 text-lg leading-7',
          !isActive && 'opacity-80',
        )}
      >
        {label}
      </PresetText>
      {badgeCount > 0 && <span className="unread-badge absolute -top-1 left-1">{badgeCount}</span>}
    </button>
  );
}
