/*
 * Shows the ComingSoon placeholder and uses none of its props.
 */
import { ComingSoon } from '../panel/ComingSoon.tsx';

interface FakeRoomSchedulesPanelProps {
  token: string;
}

export function FakeRoomSchedulesPanel(_props: FakeRoomSchedulesPanelProps) {
  return <ComingSoon />;
}
