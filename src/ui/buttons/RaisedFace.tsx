import type { ReactNode } from 'react';
import { joinClasses } from '../joinClasses.ts';

interface RaisedFaceProps {
  children: ReactNode;
  className?: string;
}

/** The glossy face of a raised button, which sinks while the button is pressed. */
export function RaisedFace({ children, className }: RaisedFaceProps) {
  return (
    <span className={joinClasses('raised-face', className)}>
      <span className="raised-gloss" />
      <span className="raised-specular" />
      <span className="relative">{children}</span>
    </span>
  );
}
