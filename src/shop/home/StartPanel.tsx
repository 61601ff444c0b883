/*
 * Shows how many players are online above the START button, and adds a VIP button for users whose
 * session marks them as superVip. Both buttons lead to the same games list, the VIP one with a
 * query parameter, and the disabled flag blocks both.
 */
import { useLocation, useNavigate } from 'react-router';
import { useStore } from 'zustand';
import { useNeedsAppTutorial, useTutorialTarget } from '#core/appTutorial/useTutorialTarget.ts';
import { sessionStore } from '#core/session/store.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { PresetText } from '#ui/text/PresetText.tsx';
import { useOnlineCount } from './useOnlineCount.ts';

interface StartPanelProps {
  disabled: boolean;
  className?: string;
}

/** Number of online players and the button to the games. */
export function StartPanel({ disabled, className }: StartPanelProps) {
  const navigate = useNavigate();
  // The strict comparison turns a missing user or an unset flag into false. When true, START
  // shrinks from 220 to 180 to make room for the second button.
  const hasVipGames = useStore(sessionStore, ({ user }) => user?.superVip === true);
  const { pathname } = useLocation();
  const needsTutorial = useNeedsAppTutorial();
  // START is offered as the tutorial's target only on the exact path /games and while the tutorial
  // is still needed.
  const startTarget = useTutorialTarget(needsTutorial && pathname === '/games');
  // Null shows LIVE, whereas a real 0 still shows "0 online".
  const onlineCount = useOnlineCount();
  return (
    <div className={joinClasses('home-control start-panel', className)}>
      <p dir="ltr" className="online-pill">
        <span className="online-dot" />
        <PresetText preset="outlinedWhite">
          {onlineCount === null ? 'LIVE' : `${onlineCount} online`}
        </PresetText>
      </p>
      <div className="flex justify-center gap-3">
        <div ref={startTarget}>
          <Button3D
            text="START"
            color="yellow"
            height="62px"
            width={hasVipGames ? 180 : 220}
            textClassName="text-3xl"
            disabled={disabled}
            onClick={() => navigate('/games/list')}
          />
        </div>
        {hasVipGames && (
          <Button3D
            text="VIP"
            color="blue"
            height="62px"
            textClassName="text-3xl"
            disabled={disabled}
            onClick={() => navigate('/games/list?vip=true')}
          />
        )}
      </div>
    </div>
  );
}
