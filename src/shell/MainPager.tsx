/*
 * Lays three pages on one track and moves it sideways to the page that the path names. The path is
 * the only source of the position; a remembered index fills in when the path names none of the
 * three. Two dialogs opened from the home page share one state, so at most one is open.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { useLocation } from 'react-router';
import { HomePage } from '#shop/HomePage.tsx';
import { ShopPage } from '#shop/ShopPage.tsx';
import { ChatListPage } from '#social/ChatListPage.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { dialogOnDemand, startHasEnded } from '#ui/onDemand.tsx';
import { PagerPage } from './PagerPage.tsx';
import { pagerIndexForPath } from './pagePlace.ts';

const NotificationsDialog = dialogOnDemand(() =>
  import('#shop/home/NotificationsDialog.tsx').then((module) => module.NotificationsDialog),
);
const RecentResultsDialog = dialogOnDemand(() =>
  import('#shop/home/RecentResultsDialog.tsx').then((module) => module.RecentResultsDialog),
);

/** Shop, home and chats side by side; all three stay mounted while the player swipes between them. */
export function MainPager() {
  const { pathname } = useLocation();
  const index = pagerIndexForPath(pathname);
  const [lastIndex, setLastIndex] = useState(index ?? 1);
  // Set during render, so React repeats the render at once, before the screen shows the old page.
  // The comparison stops this from looping.
  if (index !== null && index !== lastIndex) setLastIndex(index);
  // With a path outside the pager the track stays put: after chats (2) a null index still gives 2.
  // Without an earlier page it is 1, home.
  const shownIndex = index ?? lastIndex;
  const [dialog, setDialog] = useState<'notifications' | 'results' | null>(null);
  const closeDialog = () => setDialog(null);
  // The neighbours of the first page would delay it on slow phones.
  const [hasStarted, setStarted] = useState(false);
  useEffect(() => {
    void startHasEnded.then(() => setStarted(true));
  }, []);

  // The order must match the indexes from `pagerIndexForPath`.
  const pages: [string, ReactNode][] = [
    ['shop', <ShopPage key="shop" />],
    [
      'home',
      <HomePage
        key="home"
        onNotificationsClick={() => setDialog('notifications')}
        onRecentResultsClick={() => setDialog('results')}
      />,
    ],
    ['chat', <ChatListPage key="chat" />],
  ];
  // The shift is a share of the track, which is three screens wide: index 2 gives -200 / 3, about
  // -66.7%, which is two screens. The outer "ltr" keeps position 0 at the left, while each section
  // returns to "rtl". Pages out of view are `inert` and so take neither focus nor taps.
  return (
    <div dir="ltr" className="size-full overflow-clip">
      <div
        className="flex h-full w-[300%] transition-transform duration-[420ms] ease-settle will-change-transform"
        style={{ transform: `translateX(${(-100 * shownIndex) / pages.length}%)` }}
      >
        {pages.map(([name, page], position) => (
          <section
            key={name}
            dir="rtl"
            inert={position !== shownIndex}
            className={joinClasses(
              'h-full w-1/3 overflow-x-hidden overflow-y-auto overscroll-contain',
              position !== shownIndex && 'is-at-rest',
            )}
          >
            {(hasStarted || position === shownIndex) && (
              <PagerPage isShown={position === shownIndex}>{page}</PagerPage>
            )}
          </section>
        ))}
      </div>
      <NotificationsDialog open={dialog === 'notifications'} onClose={closeDialog} />
      <RecentResultsDialog open={dialog === 'results'} onClose={closeDialog} />
    </div>
  );
}
