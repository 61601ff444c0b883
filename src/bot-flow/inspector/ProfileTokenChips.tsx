import { profileTokens } from '#rules/bot-flow/vocabulary.ts';

/** Buttons that insert details of the bot's profile into a text. */
export const ProfileTokenChips = ({ onInsert }: { onInsert: (token: string) => void }) => (
  <div className="flex flex-wrap gap-1.5">
    {profileTokens.map(({ token, label }) => (
      <button
        key={token}
        type="button"
        title={`${token} → مشخصات ربات`}
        className="min-h-7 rounded-full bg-white/10 px-2.5 font-bold text-xs hover:bg-white/20"
        onClick={() => onInsert(token)}
      >
        {label}
      </button>
    ))}
  </div>
);
