import { useEffect, useState } from 'react';
import type { UserId } from '#rules/records/ids.ts';
import type { TableArenaState } from '#rules/table-arena/state.ts';
import { describeItemUse } from './itemUseText.ts';
import { Plate } from './Plate.tsx';

const noticeMs = 2800;

function Notice({ text }: { text: string }) {
  const [isOver, setOver] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setOver(true), noticeMs);
    return () => clearTimeout(timer);
  }, []);
  return isOver ? null : <Plate>{text}</Plate>;
}

interface ItemUseNoticeProps {
  lastItemUse: TableArenaState['lastItemUse'];
  viewerId: UserId | null;
  nameByPlayerId: ReadonlyMap<UserId, string>;
  /** The player who looked at the shell is told what he saw. */
  isPeekTold: boolean;
}

/** Tells for a moment who has used which item. */
export function ItemUseNotice({ isPeekTold, lastItemUse, nameByPlayerId, viewerId }: ItemUseNoticeProps) {
  // After a reload the last use is old news.
  const [oldUse] = useState(lastItemUse?.sequence);
  const isTold = lastItemUse && (lastItemUse.kind === 'peek' ? isPeekTold : lastItemUse.sequence !== oldUse);
  const text = isTold && describeItemUse(lastItemUse, nameByPlayerId, viewerId);
  return <div role="status">{text && <Notice key={lastItemUse.sequence} text={text} />}</div>;
}
