/*
 * Draws one row in a fixed left-to-right order: red's tricks, the trump, blue's tricks. The team
 * labels themselves run right to left. Until a trump is set, a dash holds the middle place. It
 * keeps no state, so each render depends on the given match state alone.
 */
import { cardSuitAssetKey } from '#cosmetics/cardAtlas.ts';
import { type HokmState, hokmSuitNames, hokmTeamNames } from '#rules/hokm/hokm.ts';
import { AssetCanvasImage } from '#ui/pictures/AssetCanvasImage.tsx';

/** The tricks of both teams with the trump between them. */
export function HokmScoreStrip({ state: { tricksWonByTeam, trumpSuit } }: { state: HokmState }) {
  return (
    <div dir="ltr" className="hokm-score">
      <span dir="rtl" className="hokm-tricks is-red">
        {hokmTeamNames.red}: {tricksWonByTeam.red}
      </span>
      <span className="hokm-trump">
        {trumpSuit ? (
          <AssetCanvasImage
            key={trumpSuit}
            assetKey={cardSuitAssetKey(trumpSuit)}
            alt={hokmSuitNames[trumpSuit]}
            className="h-9"
          />
        ) : (
          '—'
        )}
      </span>
      <span dir="rtl" className="hokm-tricks is-blue">
        {hokmTeamNames.blue}: {tricksWonByTeam.blue}
      </span>
    </div>
  );
}
