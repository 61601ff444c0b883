/*
 * Shows the games of one list, split into playable games and tools, and decides what a tap on a
 * card does. The address only asks for the VIP list; `useGamesList` answers in `isVipList` which
 * list is really shown, and the title, the empty text and the VIP button follow that answer. A tap
 * goes through `open`, which stops at a toast or the subscription offer, or moves on to the game's
 * rooms. The single `dialog` state names the open dialog, so the two cannot be open together.
 */
import { useState } from 'react';
import { useNavigate, useSearchParams } from 'react-router';
import { useStore } from 'zustand';
import { useNeedsAppTutorial, useTutorialTarget } from '#core/appTutorial/useTutorialTarget.ts';
import { messageOf } from '#core/messages/messageOf.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { sessionStore } from '#core/session/store.ts';
import { useHasActiveSubscription } from '#people/subscription.ts';
import { isTool } from '#rules/catalogue.ts';
import type { GameListItem } from '#rules/records/progression.ts';
import { ArenaHeader } from '#shop/home/ArenaHeader.tsx';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { playClickSound } from '#ui/buttons/clickSound.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { dialogOnDemand } from '#ui/onDemand.tsx';
import { PresetText } from '#ui/text/PresetText.tsx';
import { GameCard } from './games/GameCard.tsx';
import { useGamesList } from './games/useGamesList.ts';

/**
 * The module is fetched when the loader runs, not with this page; `then` picks its named export.
 */
const SubscriptionOffer = dialogOnDemand(() =>
  import('#shop/subscription/SubscriptionOffer.tsx').then((module) => module.SubscriptionOffer),
);
const VipRoomsDialog = dialogOnDemand(() =>
  import('./games/VipRoomsDialog.tsx').then((module) => module.VipRoomsDialog),
);

export function GamesListPage() {
  const [search] = useSearchParams();
  const navigate = useNavigate();
  // Level 1 is shown while the session has no user.
  const castleLevel = useStore(sessionStore, ({ user }) => user?.castleLevel ?? 1);
  const hasSubscription = useHasActiveSubscription();
  // Only the exact text `true` asks for the VIP list; `?vip=1` gives the normal one.
  const { data: games, error, isLoading, refetch, isVipList } = useGamesList(search.get('vip') === 'true');
  const [dialog, setDialog] = useState<'subscription' | 'vipRooms' | null>(null);
  const needsTutorial = useNeedsAppTutorial();
  // While the games are undefined this is an empty list, so the section stays hidden.
  const playable = games?.filter((game) => !isTool(game.slug)) ?? [];
  // The tutorial needs a game that opens without a subscription or Super VIP, and only active
  // cards can be pressed.
  const hasFreeGame = playable.some(({ status, superVip, vip }) => status === 'active' && !vip && !superVip);
  const gridTarget = useTutorialTarget(needsTutorial && hasFreeGame);
  const closeDialog = () => setDialog(null);

  // The order counts: a game with both flags first needs the subscription and then the Super VIP
  // right.
  const open = (game: GameListItem) => {
    if (game.vip && !hasSubscription) {
      if (needsTutorial) showToast('برای آموزش یک بازی رایگان را انتخاب کنید');
      else setDialog('subscription');
      return;
    }
    // Read from the store at the moment of the tap, so a right gained since the last render
    // counts. A missing user has no right.
    if (game.superVip && !sessionStore.getState().user?.superVip) {
      showToast('برای ورود به این بازی باید مجوز Super VIP داشته باشید');
      return;
    }
    playClickSound();
    navigate(`/games/${game.id}/rooms`);
  };
  // Both sections use this, so tools pass the same checks as games.
  const grid = (shown: GameListItem[]) => (
    <ul className="grid grid-cols-2 gap-4">
      {shown.map((game) => (
        <li key={game.id}>
          <GameCard game={game} onPress={() => open(game)} />
        </li>
      ))}
    </ul>
  );
  const tools = games?.filter((game) => isTool(game.slug)) ?? [];

  // The error panel needs `games` to be undefined, so a failed refresh leaves the games already
  // loaded on screen. The empty text needs a loaded list of length 0, so it stays away during
  // loading and after a failed first load.
  return (
    <div dir="rtl" className="mx-auto flex h-full max-w-[30rem] flex-col text-white">
      <ArenaHeader level={castleLevel} celebrationMode hideLogo />
      <div className="flex flex-col items-center gap-2 px-4 pt-4 pb-3">
        <PresetText as="h1" preset="outlinedWhite" className="text-3xl">
          {isVipList ? 'لیست بازی‌های VIP' : 'لیست بازی‌ها'}
        </PresetText>
        {isVipList && (
          <Button3D text="دسترسی vip" color="blue" height="40px" onClick={() => setDialog('vipRooms')} />
        )}
      </div>
      <div className={joinClasses('games-scroll', needsTutorial && 'is-pointed-at')}>
        {isLoading && <p className="py-10 text-center font-bold">در حال بارگذاری بازی‌ها...</p>}
        {error && !games && (
          <div className="flex flex-col items-center gap-3 rounded-3xl bg-night/70 p-6 text-center">
            <p dir="auto" className="font-extrabold">
              Could not load games.
            </p>
            <p className="text-sm">{messageOf(error, 'Please try again.')}</p>
            <Button3D text="Retry" color="blue" onClick={() => refetch()} />
          </div>
        )}
        {playable.length > 0 && <div ref={gridTarget}>{grid(playable)}</div>}
        {tools.length > 0 && (
          <>
            <PresetText
              as="h2"
              preset="outlinedWhite"
              className={`mb-3 text-center text-2xl ${playable.length > 0 ? 'mt-8' : ''}`}
            >
              ابزارها
            </PresetText>
            {grid(tools)}
          </>
        )}
        {games?.length === 0 && (
          <p className="rounded-3xl bg-night/70 p-6 text-center font-bold">
            {isVipList ? 'فعلا بازی VIP وجود ندارد.' : 'فعلا بازی‌ای وجود ندارد.'}
          </p>
        )}
      </div>
      <SubscriptionOffer open={dialog === 'subscription'} onClose={closeDialog} />
      {isVipList && <VipRoomsDialog open={dialog === 'vipRooms'} onClose={closeDialog} />}
    </div>
  );
}
