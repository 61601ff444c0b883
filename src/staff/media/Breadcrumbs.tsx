/*
 * Draws a folder path as a row of buttons from the root to the current folder. Each button carries
 * the path that leads up to it and hands it to `onOpen`; the row changes only when the parent
 * passes a new `path`.
 */
import { Fragment } from 'react';
import { joinClasses } from '#ui/joinClasses.ts';
import { partsOf } from './mediaFolder.ts';

interface BreadcrumbsProps {
  /** Label of the root. */
  root: string;
  /**
   * The root itself is the empty path.
   */
  path: string;
  onOpen: (path: string) => void;
}

/** The way from the root to the current folder. */
export function Breadcrumbs({ root, path, onOpen }: BreadcrumbsProps) {
  const parts = partsOf(path);
  // The parts a, b and c give the paths '', 'a', 'a/b' and 'a/b/c'. No two are alike, even when
  // folders share a name, so they serve as React keys. Without parts the root is the only step.
  const steps = [
    { label: root, path: '' },
    ...parts.map((label, index) => ({ label, path: parts.slice(0, index + 1).join('/') })),
  ];
  // The steps run from left to right even on a right-to-left page, and `bdi` keeps a Persian
  // folder name from disturbing the order around it.
  return (
    <nav
      dir="ltr"
      aria-label="مسیر پوشه"
      className="flex min-w-0 flex-1 items-center overflow-x-auto overscroll-contain rounded-xl bg-white px-1 [scrollbar-width:none]"
    >
      {steps.map((step, index) => {
        // The current step can still be pressed and then reports the path that is already open.
        const isCurrent = index === steps.length - 1;
        return (
          <Fragment key={step.path}>
            {index > 0 && <span className="text-ink/35">/</span>}
            <button
              type="button"
              aria-current={isCurrent ? 'location' : undefined}
              className={joinClasses(
                'min-h-10 min-w-8 shrink-0 rounded-lg px-2 text-sm font-bold whitespace-nowrap',
                isCurrent ? 'text-deep' : 'text-ink/70 active:bg-ink/10',
              )}
              onClick={() => onOpen(step.path)}
            >
              <bdi>{step.label}</bdi>
            </button>
          </Fragment>
        );
      })}
    </nav>
  );
}
