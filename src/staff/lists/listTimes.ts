/*
 * Turns time values into the short texts that lists show.
 */
import { formatFaDate, formatFaTime } from '#ui/text/dates.ts';

/** "1404 دی 5, 16:20" */
export const formatListDateTime = (value: string) =>
  formatFaDate(value, {
    year: 'numeric',
    month: 'short',
    day: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
  });

/**
 * Null, an empty string and a time that formats to an empty text all end as dashes.
 */
export const timeOrDashes = (value: string | null | undefined) => (value && formatFaTime(value)) || '--:--';
