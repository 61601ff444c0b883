/*
 * Builds the frame that stands around the app's pages and decides from session, server gates and
 * path what may appear in it. The path becomes a `place`, the session store gives status and role,
 * and both feed flags that pick the layers, the offsets and the dialogs below. A forced update
 * replaces the whole tree, while a restriction takes out only header, pages, navigation and their
 * sheets. `IdleDetector` reports pauses back into `isPaused`, which goes to the background and to
 * the hooks that take it.
 */
import { useEffect, useLayoutEffect, useMemo, useState } from 'react';
import { Outlet, useLocation, useNavigate } from 'react-router';
import { useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { useNeedsAppTutorial } from '#core/appTutorial/useTutorialTarget.ts';
import { CHAT_MEDIA_BAR_HEIGHT, chatMediaPlayerStore } from '#core/audio/chatMediaPlayer.ts';
import { sessionStore } from '#core/session/store.ts';
import { useChatBanExpiry } from '#people/chats/useChatBanExpiry.ts';
import { useSocialEvents } from '#people/useSocialEvents.ts';
import { isStaffRole } from '#rules/sharedRules.ts';
import { AppHeader } from '#shell/frame/AppHeader.tsx';
import { BottomNav } from '#shell/frame/BottomNav.tsx';
import { PendingItemEffects } from '#shop/reveal/PendingItemEffects.tsx';
import { DailyLimitDialogs } from '#shop/subscription/DailyLimitDialogs.tsx';
import { guardSecondTap } from '#ui/dialogs/secondTap.ts';
import { AppBackground } from '#ui/frame/AppBackground.tsx';
import { dialogOnDemand } from '#ui/onDemand.tsx';
import { ExitDialog } from './ExitDialog.tsx';
import { ForcedUpdateScreen } from './gates/ForcedUpdateScreen.tsx';
import { Gates } from './gates/Gates.tsx';
import { useAnnouncement } from './gates/useAnnouncement.ts';
import { useInstallGuide } from './gates/useInstallGuide.ts';
import { useServerGates } from './gates/useServerGates.ts';
import { MainPager } from './MainPager.tsx';
import { PageFrame } from './PageFrame.tsx';
import { getBackgroundPan, getPagePlace } from './pagePlace.ts';
import { ConnectionNotice } from './session/ConnectionNotice.tsx';
import { IdleDetector } from './session/IdleDetector.tsx';
import { ImpersonationBanner, impersonationBannerHeight } from './session/ImpersonationBanner.tsx';
import { SessionErrorDialog } from './session/SessionErrorDialog.tsx';
import { useServerDataReset } from './session/serverDataCache.ts';
import { handleSessionError, sessionErrorStore } from './session/sessionErrors.ts';
import { useChannelErrors } from './session/useChannelErrors.ts';
import { useConnectionWatch } from './session/useConnectionWatch.ts';
import { useSignInServices } from './session/useSignInServices.ts';
import { useUserRefresh } from './session/useUserRefresh.ts';
import { SignInSheet } from './signIn/SignInSheet.tsx';
import { useSignInSheet } from './signIn/useSignInSheet.ts';
import { SplashProgress } from './start/SplashProgress.tsx';
import { useStartUp } from './start/useStartUp.ts';
import { ToastHost } from './ToastHost.tsx';
import { AppTutorial } from './tutorial/AppTutorial.tsx';
import { useAppAudio } from './useAppAudio.ts';
import { useBackButton } from './useBackButton.ts';
import { useRunningGame } from './useRunningGame.ts';
import { useThemeColor } from './useThemeColor.ts';
import { useVoicePlace } from './useVoicePlace.ts';

const InstallGuideSheet = dialogOnDemand(
  () => import('./gates/InstallGuideSheet.tsx').then((module) => module.InstallGuideSheet),
  { isUnasked: true },
);

const MyProfileSheet = dialogOnDemand(() =>
  import('#social/profile/MyProfileSheet.tsx').then((module) => module.MyProfileSheet),
);

/**
 * In pixels. The number is not measured from `AppHeader`, so a header of another height needs a
 * change here too, or pages and banner would start at the wrong place.
 */
const headerHeight = 64;

export function AppShell() {
  const { pathname } = useLocation();
  const place = useMemo(() => getPagePlace(pathname), [pathname]);
  // The selector builds a new object on each call. `useShallow` compares its fields, so the shell
  // renders again only when one of them changes; without it each new object would count as a
  // change.
  const { status, role, timeoutBlock, isImpersonating, refreshCurrentUser } = useStore(
    sessionStore,
    useShallow((session) => ({
      status: session.status,
      role: session.user?.role,
      timeoutBlock: session.timeoutBlock,
      isImpersonating: session.isImpersonating,
      refreshCurrentUser: session.refreshCurrentUser,
    })),
  );
  const hasSessionError = useStore(sessionErrorStore, ({ isOpen }) => isOpen);
  // Focus pages reserve no room for the bar, even while a media file is loaded.
  const hasPlayingBar = useStore(chatMediaPlayerStore, ({ url }) => url !== null) && !place.isFocus;
  const needsTutorial = useNeedsAppTutorial();
  // Changed through `IdleDetector` alone. A pause also takes `ConnectionNotice` off room and game
  // pages.
  const [isPaused, setIsPaused] = useState(false);
  const [isExitOpen, setExitOpen] = useState(false);
  const [isProfileOpen, setProfileOpen] = useState(false);
  // Stays true once set, for as long as the shell is mounted. The path then decides whether the
  // update screen is held back.
  const [isCorrectingRelease, setCorrectingRelease] = useState(false);
  const navigate = useNavigate();

  const startUp = useStartUp();
  const gates = useServerGates();
  // A failed start is not "done" either: the splash progress stays mounted while `Gates` gets the
  // failure and the retry.
  const isStarted = startUp.phase === 'done';
  const isRestricted = timeoutBlock !== null;
  // An administrator who announced a wrong version can still correct it in the panel.
  const isAdmin = status === 'authenticated' && role === 'admin';
  // All three conditions are needed to hide the update. An administrator who leaves "/panel" for
  // another page gets the update screen again as long as the gates still ask for it.
  const isUpdateShown = gates.isUpdateShown && !(isAdmin && isCorrectingRelease && pathname === '/panel');
  // A soft update is left to `Gates`, inside the normal tree; a forced one leads to the early
  // return below.
  const isUpdateForced = isUpdateShown && !gates.isUpdateSoft;
  // The flag alone changes nothing while the path is still another one, so the update screen
  // remains until the navigation has reached "/panel".
  const correctRelease = () => {
    setCorrectingRelease(true);
    navigate('/panel');
  };
  // A staff member who acts as a bot must be able to return to his account, or nobody could end the lockdown.
  const isLockedDown =
    gates.lockdownMessage !== null && !isStaffRole(role) && !isImpersonating && status !== 'idle';

  const signIn = useSignInSheet({ status, isStarted, isRestricted, isLockedDown });
  const announcement = useAnnouncement(gates.announcement);
  // Soft and forced updates both count here, as does a start that has not finished.
  const installGuide = useInstallGuide(status, !isStarted || isUpdateShown);

  useAppAudio(isStarted, place.isGame);
  useVoicePlace(pathname);
  // biome-ignore lint/correctness/useExhaustiveDependencies: every page appears below the finger that opened it.
  useLayoutEffect(guardSecondTap, [pathname]);
  useServerDataReset();
  useUserRefresh(isPaused);
  useChatBanExpiry();
  useRunningGame(isPaused);
  useChannelErrors(isPaused);
  useConnectionWatch(place.isRoom || place.isGame, isPaused);
  useSocialEvents(isPaused);
  useSignInServices();
  // `ExitDialog` is not in the tree during a forced update, so the hook is told through `isLocked`
  // that this state applies.
  useBackButton({ isExitOpen, setExitOpen, isLocked: isUpdateForced });
  useThemeColor(isStarted && !isRestricted && (place.isRoom || place.isGame));

  // The exit dialog is rendered outside the restricted branch and would otherwise stay open across
  // the change. The profile sheet does unmount, but its flag would open it again once the
  // restriction ends. The effect runs only when `isRestricted` changes, so the exit dialog can
  // still be opened during a restriction.
  useEffect(() => {
    if (!isRestricted) return;
    setExitOpen(false);
    setProfileOpen(false);
  }, [isRestricted]);

  // Must stay below every hook call of this component, because React needs the same hooks in the
  // same order on each render. The hooks above therefore keep running behind the update screen.
  if (isUpdateForced) {
    return (
      <ForcedUpdateScreen
        serverVersion={gates.serverVersion}
        onCorrect={isAdmin ? correctRelease : undefined}
      />
    );
  }

  // Means any page except a game, not just the home page. A restriction is not part of it, so the
  // tutorial and the item effects below check that separately.
  const isAtHome = isStarted && status === 'authenticated' && !place.isGame;
  // The announcement waits for the tutorial and for the sign-in sheet, and appears by itself once
  // neither is in the way.
  const isAnnouncementShown = announcement.isNews && !needsTutorial && isAtHome && !signIn.isOpen;
  // Two sums, because the banner sits directly under the header while the page starts below the
  // banner. Without media bar and impersonation both are 64; with impersonation only `pagePixels`
  // grows, by the banner's height.
  const headerPixels = headerHeight + (hasPlayingBar ? CHAT_MEDIA_BAR_HEIGHT : 0);
  const pagePixels = headerPixels + (isImpersonating ? impersonationBannerHeight : 0);
  // The restriction is tested first, so it wins over an open sign-in sheet. Banner and exit dialog
  // move to the same "wayOut" layer then.
  const errorLayer = isRestricted ? 'wayOut' : signIn.isOpen ? 'question' : 'dialog';
  const isIdleSuspended = isRestricted || isLockedDown || hasSessionError || signIn.isOpen || place.isGame;

  // Whatever must survive a restriction stands outside the inner branch: banner, idle detection,
  // error and exit dialogs, toasts. While the status is "idle" a notice takes the place of the
  // page, so no page mounts before the session is settled. The `update` object overrides the
  // `isUpdateShown` of the gates with the one computed here, which knows the administrator's
  // exception.
  return (
    <AppBackground
      pathname={pathname}
      backgroundPanDirection={getBackgroundPan(pathname)}
      isPaused={isPaused}
    >
      <Gates
        isConnectionFailed={startUp.phase === 'failed'}
        onRetry={startUp.retry}
        restriction={timeoutBlock?.message ?? null}
        update={{ ...gates, isUpdateShown }}
        lockdown={isLockedDown ? gates.lockdownMessage : null}
        onStaffSignIn={status === 'authenticated' ? null : signIn.openForStaff}
        announcement={isAnnouncementShown ? gates.announcement : null}
        onAnnouncementRead={announcement.close}
      />
      {!isStarted && <SplashProgress />}
      <ImpersonationBanner
        top={place.isFocus || isRestricted ? null : `calc(var(--app-header-top) + ${headerPixels}px)`}
        layer={isRestricted ? 'wayOut' : place.isFocus ? 'menu' : 'banner'}
        isOverGate={isRestricted}
      />
      {isRestricted ? (
        <main aria-hidden className="flex-1" />
      ) : (
        <>
          <AppHeader onProfileClick={() => setProfileOpen(true)} />
          <PageFrame place={place} headerOffset={`calc(var(--app-header-top) + ${pagePixels}px)`}>
            {status === 'idle' && (
              <p dir="rtl" className="m-6 rounded-2xl bg-night/70 p-5 text-center font-bold text-white">
                در حال بررسی وضعیت ورود...
              </p>
            )}
            {status !== 'idle' && (place.isPager ? <MainPager /> : <Outlet />)}
          </PageFrame>
          {!place.isFocus && <BottomNav />}
          <MyProfileSheet open={isProfileOpen} onClose={() => setProfileOpen(false)} />
          <SignInSheet
            open={signIn.isOpen}
            layer={signIn.isForStaff ? 'staffSignIn' : 'signIn'}
            onConnectionError={handleSessionError}
          />
          <InstallGuideSheet open={installGuide.isOpen} onClose={installGuide.close} />
        </>
      )}
      <IdleDetector
        status={status}
        suspend={isIdleSuspended}
        refreshCurrentUser={refreshCurrentUser}
        onOffline={handleSessionError}
        onPausedChange={setIsPaused}
      />
      {(place.isRoom || place.isGame) && !isPaused && <ConnectionNotice isMatch={place.isGame} />}
      <SessionErrorDialog layer={errorLayer} />
      <ExitDialog
        open={isExitOpen}
        onClose={() => setExitOpen(false)}
        // Above the splash screen, too.
        layer={isRestricted ? 'wayOut' : isStarted ? 'question' : 'cover'}
      />
      {isAtHome && !isRestricted && (
        <>
          <AppTutorial blocked={isLockedDown || isUpdateShown || signIn.isOpen} />
          <PendingItemEffects />
        </>
      )}
      <DailyLimitDialogs />
      <ToastHost />
    </AppBackground>
  );
}
