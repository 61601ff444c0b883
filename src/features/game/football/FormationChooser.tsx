/*
 * Lets each player pick a starting formation from small drawings of the own half. The match state
 * alone decides what is shown: the buttons for a player without a formation, a waiting text for
 * one who has chosen and for spectators. A click only reports the id through `onChoose`; the view
 * changes when the new state comes back.
 */
import { createPortal } from 'react-dom';
import type { FootballState } from '#rules/football/football.ts';
import {
  footballFormationIds,
  footballFormationLayouts,
  footballFormationNames,
} from '#rules/football/formations.ts';
import type { UserId } from '#rules/records/ids.ts';
import { layerIndex } from '#ui/layers.ts';

/**
 * The variant is read from the end of the id alone, so an id without this suffix gets the other
 * label.
 */
const isDefensive = (formationId: string) => formationId.endsWith('-defensive');
const variantOf = (formationId: string) => (isDefensive(formationId) ? 'دفاعی' : 'جلوتر');
const nameOf = (formationId: string) => footballFormationNames.get(formationId) ?? formationId;

/** The own half, with the goal at the bottom. */
function FormationDiagram({ formationId }: { formationId: string }) {
  // An unknown id draws an empty half. In the circles below, x counts from the middle and y from
  // 0.5 at the halfway line to 1 at the goal line: a spot at x 0.25, y 0.75 is drawn at 73, 50.
  const spots = footballFormationLayouts.get(formationId) ?? [];
  return (
    <svg viewBox="0 0 100 100" className="football-formation" aria-hidden>
      <rect x={4} y={4} width={92} height={92} rx={4} fill="#1a6b2e" stroke="#fff" strokeOpacity={0.4} />
      <g fill="none" stroke="#fff" strokeOpacity={0.45}>
        <path d="M28 4 A22 22 0 0 0 72 4" />
        <path d="M25 96 V80 H75 V96" />
        <path d="M38 80 Q50 68 62 80" />
      </g>
      {spots.map(({ x, y }) => (
        <circle
          key={`${x} ${y}`}
          cx={50 + 92 * x}
          cy={4 + 184 * (y - 0.5)}
          r={5.5}
          fill="#38bdf8"
          stroke="#fff"
        />
      ))}
    </svg>
  );
}

interface FormationChooserProps {
  state: FootballState;
  currentUserId: UserId | null;
  onChoose(formationId: string): void;
}

/** Covers the page until both players have chosen where their discs stand. */
export function FootballFormationChooser({ state, currentUserId, onChoose }: FormationChooserProps) {
  const { awayFormationId, homeFormationId, phase, players, status } = state;
  if (phase !== 'choosing_formation' || status !== 'playing') return null;
  const me = players.find(({ id }) => id === currentUserId);
  // Anyone who is not the home player gets the away formation here, spectators included, so the
  // uses of `chosen` below check `me` as well.
  const chosen = me?.side === 'home' ? homeFormationId : awayFormationId;
  const mayChoose = me !== undefined && !chosen;

  // Rendered into the body, so the board's own layout does not confine it.
  return createPortal(
    <div lang="fa" dir="rtl" className="football-chooser" style={{ zIndex: layerIndex('frame') }}>
      <p role="status" className="board-banner">
        {mayChoose ? 'آرایش خود را انتخاب کنید' : 'منتظر انتخاب حریف...'}
      </p>
      {me && <p className="football-aim">با مهره‌ها گل بزنید؛ هر کس زودتر 3 گل بزند برنده است</p>}
      {mayChoose ? (
        <div dir="ltr" className="football-formations">
          {footballFormationIds.map((id) => (
            <button
              key={id}
              type="button"
              aria-label={`${nameOf(id)} ${variantOf(id)}`}
              onClick={() => onChoose(id)}
            >
              <FormationDiagram formationId={id} />
              {nameOf(id)}
              <small>{variantOf(id)}</small>
            </button>
          ))}
        </div>
      ) : (
        <p className="board-banner">
          {me && chosen
            ? `آرایش شما: ${nameOf(chosen)}${isDefensive(chosen) ? ' دفاعی' : ''}`
            : 'در حال آماده‌سازی...'}
        </p>
      )}
    </div>,
    document.body,
  );
}
