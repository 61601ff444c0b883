/*
 * Turns an item use into one Persian sentence, chosen by the kind of item and by who is looking.
 */
import type { UserId } from '#rules/records/ids.ts';
import type { TableArenaItemUse } from '#rules/table-arena/state.ts';

/** What the viewer is told about a used item; null for nothing. */
export function describeItemUse(
  { ejectedShell, kind, peekedShell, playerId }: TableArenaItemUse,
  nameByPlayerId: ReadonlyMap<UserId, string>,
  viewerId: UserId | null,
): string | null {
  // An empty or unknown name becomes the general word for a player.
  const name = nameByPlayerId.get(playerId) || 'بازیکن';
  switch (kind) {
    case 'life':
      return `${name} یک جان گرفت`;
    case 'peek':
      // The shell's kind is secret, so everybody but the player who looked gets null.
      if (viewerId !== playerId || !peekedShell) return null;
      return peekedShell === 'live' ? 'تیر واقعی' : 'تیر مشقی';
    case 'eject': {
      // Without a known shell the sentence simply ends after the verb.
      const shell = ejectedShell && `: ${ejectedShell === 'live' ? 'واقعی' : 'مشقی'}`;
      return `${name} فشنگ فعلی را درآورد${shell ?? ''}`;
    }
    case 'skip':
      return `${name} نوبت بعدی حریف را رد کرد`;
    case 'double':
      return `${name} دو شلیک پشت سر هم گرفت`;
    case 'invert':
      return `${name} فشنگ فعلی را برعکس کرد`;
  }
}
