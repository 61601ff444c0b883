/*
 * Draws the microphone button and, after a failure, a button to reconnect. Three states decide its
 * behaviour: a ban disables it, a missing subscription turns a click into the offer, and otherwise
 * pressing starts to talk. The talking itself is handled by the `talk` object that the caller
 * passes in; this component keeps no state.
 */
import { chatBanMessage } from '#rules/sharedRules.ts';
import { IconButton3D } from '#ui/buttons/IconButton3D.tsx';
import { sinkWhilePressed } from '#ui/buttons/press.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { micIconUrl } from '#ui/pictures/pictures.ts';
import { LockIcon } from '#ui/settings/LockIcon.tsx';
import type { Talk } from './useTalkButton.ts';

interface TalkButtonProps {
  talk: Talk;
  isBanned: boolean;
  isSubscribed: boolean;
  /** For a user without a subscription. */
  onOffer: () => void;
}

function getTexts({ isBanned, isSubscribed, talk }: TalkButtonProps): { label: string; title: string } {
  // Comes first, so a banned user without a subscription reads about the ban and not about an
  // offer that the disabled button could not open.
  if (isBanned) return { label: chatBanMessage, title: chatBanMessage };
  if (!isSubscribed) {
    return { label: 'وویس با اشتراک فعال می‌شود', title: 'برای استفاده از وویس اشتراک تهیه کنید' };
  }
  // While talking only the title changes; the accessible name stays the same.
  return { label: 'Hold to talk', title: talk.isTalking ? 'Talking...' : 'Hold to talk' };
}

export function TalkButton(props: TalkButtonProps) {
  const { isBanned, isSubscribed, onOffer, talk } = props;
  const { label, title } = getTexts(props);
  // Both reasons show the lock, but only a ban disables the button, as the click for the offer
  // must still get through.
  const isLocked = isBanned || !isSubscribed;
  const color = talk.isTalking ? 'green' : 'blue';
  return (
    <>
      <button
        type="button"
        aria-label={label}
        title={title}
        disabled={isBanned}
        className={joinClasses('press talk-button', talk.isTalking && 'is-talking')}
        onPointerDown={(event) => {
          sinkWhilePressed(event);
          // The check is needed because the button stays enabled without a subscription, and its
          // press must not start to talk.
          if (!isLocked) talk.press(event);
        }}
        onClick={isLocked ? onOffer : undefined}
        onContextMenu={(event) => event.preventDefault()}
      >
        <IconButton3D
          as="div"
          icon={micIconUrl}
          iconAlt="میکروفن"
          size={48}
          color={isLocked ? 'blueGray' : color}
        />
        {isLocked && (
          <span className="talk-lock">
            <LockIcon />
          </span>
        )}
      </button>
      {talk.hasFailed && !isBanned && (
        <button type="button" className="press talk-retry" onClick={talk.reconnect}>
          اتصال دوبارهٔ صدا
        </button>
      )}
    </>
  );
}
