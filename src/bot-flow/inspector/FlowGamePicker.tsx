/*
 * Lets the user tie a node to one game or to several, through a button that unfolds a list. The
 * list is fetched anew at each opening, while the choice itself lives with the caller and comes
 * back through props. Whether the props hold slugs decides the mode: one game closes the list once
 * chosen, several keep it open for more clicks.
 */
import { useId, useState } from 'react';
import { getAdminBotFlowGames } from '#core/rest/staff/adminBots.ts';
import { readSessionToken } from '#core/session/store.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { faNumberFormat } from '#ui/text/format.ts';
import { PanelButton } from '../sides/PanelButton.tsx';
import { toggleSlug } from './fieldEdits.ts';
import { Hint } from './fields.tsx';

interface OneGame {
  /** Empty for every game. */
  slug: string;
  /**
   * Kept beside the slug so that the closed button can name the game before any list has been
   * fetched.
   */
  name: string;
  onChange: (slug: string, name: string) => void;
}

interface SeveralGames {
  /**
   * An empty list means every game.
   */
  slugs: string[];
  onChange: (slugs: string[]) => void;
}

interface BotFlowGame {
  slug: string;
  name: string;
}

/** Limits a node to the rooms of one game, or of several. */
export function FlowGamePicker(props: OneGame | SeveralGames) {
  const [isOpen, setOpen] = useState(false);
  const [games, setGames] = useState<BotFlowGame[]>([]);
  const [status, setStatus] = useState<'idle' | 'loading' | 'error'>('idle');
  const captionId = useId();
  const isMulti = 'slugs' in props;
  // Brings both modes to one list. An empty slug is dropped, so "every game" is an empty array
  // either way.
  const chosen = isMulti ? props.slugs : [props.slug].filter(Boolean);

  // Handles its own failures, so callers need not await it. After a failure the games of an
  // earlier load stay listed below the error text.
  async function loadGames() {
    setStatus('loading');
    try {
      const answer = await getAdminBotFlowGames(readSessionToken());
      // Sorts a copy, which leaves the received array as it was, and compares names by Persian
      // rules.
      setGames([...answer].sort((a, b) => a.name.localeCompare(b.name, 'fa')));
      setStatus('idle');
    } catch {
      setStatus('error');
    }
  }

  // Loads only on the way to open, so closing and opening again is also how a user retries after
  // an error or an empty list.
  function toggle() {
    if (!isOpen) loadGames();
    setOpen(!isOpen);
  }

  // Clears the choice; the single mode must clear the name along with the slug, or the two would
  // disagree.
  function chooseAll() {
    if (isMulti) return props.onChange([]);
    props.onChange('', '');
    setOpen(false);
  }

  // With several games a click adds or removes one: ['a', 'b'] and a click on b gives ['a'].
  function choose({ slug, name }: BotFlowGame) {
    if (isMulti) return props.onChange(toggleSlug(props.slugs, slug));
    props.onChange(slug, name);
    setOpen(false);
  }

  // The order matters: loading comes before the choice, and an empty choice before the count, so a
  // count of zero is not shown. A single game with a blank name falls back to its slug.
  function describeChoice(): string {
    if (isOpen && status === 'loading') return 'در حال دریافت بازی‌ها…';
    if (chosen.length === 0) return 'همه بازی‌ها';
    if (isMulti) return `${faNumberFormat.format(chosen.length)} بازی انتخاب شده`;
    return props.name.trim() || props.slug;
  }

  return (
    <div className="flex flex-col gap-1.5">
      <span id={captionId} className="font-extrabold text-white/90 text-xs">
        {isMulti ? 'بازی‌ها' : 'بازی مشخص'}
      </span>
      <PanelButton
        aria-describedby={captionId}
        aria-expanded={isOpen}
        className="truncate text-start"
        onClick={toggle}
      >
        {describeChoice()}
      </PanelButton>
      {isOpen && (
        <div className="flex max-h-48 flex-col gap-0.5 overflow-y-auto rounded-lg border border-white/15 p-1">
          <GameRow name="همه بازی‌ها" isChosen={chosen.length === 0} onClick={chooseAll} />
          {status === 'error' && <p className="p-2 text-red-300 text-xs">دریافت لیست بازی‌ها ناموفق بود</p>}
          {status === 'idle' && games.length === 0 && (
            <p className="p-2 text-white/70 text-xs">بازی‌ای نیست. دوباره کلیک کن.</p>
          )}
          {games.map((game) => (
            <GameRow
              key={game.slug}
              name={game.name}
              isChosen={chosen.includes(game.slug)}
              onClick={() => choose(game)}
            />
          ))}
        </div>
      )}
      <Hint>
        {isMulti
          ? 'با انتخاب بازی، این اطلاعات فقط در روم بازی‌های انتخاب‌شده استفاده می‌شود.'
          : 'اگر بازی انتخاب شود، این تریگر فقط در روم همان بازی اجرا می‌شود.'}
      </Hint>
    </div>
  );
}

interface GameRowProps {
  name: string;
  isChosen: boolean;
  onClick: () => void;
}

const GameRow = ({ name, isChosen, onClick }: GameRowProps) => (
  <button
    type="button"
    aria-pressed={isChosen}
    className={joinClasses(
      'min-h-8 shrink-0 rounded-md px-2 text-start font-bold text-sm',
      isChosen ? 'bg-sky-600/60' : 'hover:bg-white/10',
    )}
    onClick={onClick}
  >
    {name}
  </button>
);
