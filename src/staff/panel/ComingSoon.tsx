/*
 * Shows one fixed notice and takes no props or state.
 */
import { ListNotice } from '../lists/ListNotice.tsx';

export function ComingSoon() {
  return <ListNotice text="به‌زودی" />;
}
