/**
 * Draws the panel's icons as inline SVG from a table of path data on a 24 by 24 grid. The names a
 * caller may use are derived from the table's keys, so a new entry is at once a valid name.
 */
const paths = {
  play: 'M7 4.5v15l12-7.5z',
  pause: 'M6 5h4v14H6zM14 5h4v14h-4z',
  undo: 'M9 5 4 10l5 5v-3.5h5a3.5 3.5 0 0 1 0 7H8v2h6a5.5 5.5 0 0 0 0-11H9z',
  download: 'M11 4h2v8.2l3-3 1.4 1.4L12 16l-5.4-5.4L8 9.2l3 3zM4 18h16v2H4z',
  upload: 'M11 16V7.8l-3 3-1.4-1.4L12 4l5.4 5.4-1.4 1.4-3-3V16zM4 18h16v2H4z',
  add: 'M11 5h2v6h6v2h-6v6h-2v-6H5v-2h6z',
  remove: 'M9 4h6l1 2h4v2H4V6h4zM6 9h12l-1 11H7z',
  eye: 'M12 6c4.5 0 8 3 9.5 6-1.5 3-5 6-9.5 6s-8-3-9.5-6C4 9 7.5 6 12 6m0 2.200a3.8 3.8 0 1 0 0 7.6 3.8 3.8 0 0 0 0-7.600m0 2a1.8 1.8 0 1 1 0 3.6 1.8 1.8 0 0 1 0-3.6',
} as const;

interface IconProps {
  name: keyof typeof paths;
  isStruck?: boolean;
}

/**
 * The even-odd rule leaves holes where outlines overlap, as in the eye. The strike is a separate
 * diagonal stroke from 4,4 to 20,20. The SVG is hidden from screen readers, so the surrounding
 * button needs its own text or label.
 */
export function Icon({ name, isStruck = false }: IconProps) {
  return (
    <svg className="icon" viewBox="0 0 24 24" aria-hidden="true">
      <path d={paths[name]} fillRule="evenodd" />
      {isStruck && <path d="m4 4 16 16" stroke="currentColor" strokeWidth="2.2" />}
    </svg>
  );
}
