/**
 * Draws one of four icons as an inline SVG. A single table holds colour and path for each kind,
 * and its keys also form the type of the allowed kinds, so a new entry there is accepted by
 * callers at once.
 */
const drawings = {
  folder: {
    color: '#e6a117',
    path: 'M3 7.500a2 2 0 0 1 2-2h4.200l2.300 2.500H19a2 2 0 0 1 2 2v7.500a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2z',
  },
  film: {
    color: '#7a4fd0',
    path: 'M4 5h16v14H4zM8 5v14M16 5v14M4 9.700h4M4 14.300h4M16 9.700h4M16 14.300h4',
  },
  document: { color: '#4d7396', path: 'M6 3h8l4.500 4.500V21H6zM13.500 3v5h5M9 12.500h6.500M9 16h6.500' },
  note: {
    color: '#12909d',
    path: 'M9 17.500V5.500l10-2v12M9 17.500a2.500 2.500 0 1 1-5 0 2.500 2.500 0 0 1 5 0M19 15.500a2.500 2.500 0 1 1-5 0 2.500 2.500 0 0 1 5 0',
  },
} as const;

interface FileIconProps {
  kind: keyof typeof drawings;
  className?: string;
}

export function FileIcon({ kind, className = 'size-8' }: FileIconProps) {
  // One colour serves twice: the outline is drawn in full and the fill at 0.16 opacity, so a
  // drawing needs no second shade.
  const { color, path } = drawings[kind];
  return (
    <svg viewBox="0 0 24 24" className={`shrink-0 ${className}`} aria-hidden="true">
      <path
        d={path}
        fill={color}
        fillOpacity={0.16}
        stroke={color}
        strokeWidth="1.7"
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </svg>
  );
}
