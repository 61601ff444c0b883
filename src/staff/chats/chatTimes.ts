import { formatFaDate } from '#ui/text/dates.ts';

/** "10/5, 16:20" */
export const formatChatTime = (value: string) =>
  formatFaDate(value, { month: 'numeric', day: 'numeric', hour: '2-digit', minute: '2-digit' });
