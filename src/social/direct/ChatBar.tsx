/*
 * Draws a bar whose pattern image lies over a blue gradient, with its children centred in a column
 * of at most 40rem.
 */
import type { ReactNode } from 'react';
import { resolveAssetUrl } from '#media/assetManager.ts';
import { chatBarBackgroundUrl } from './pictures.ts';

interface ChatBarProps {
  /**
   * Becomes the rendered tag itself, so assistive technology meets a real header or footer.
   */
  as: 'header' | 'footer';
  className: string;
  children: ReactNode;
}

/** The patterned bar behind the header and the composer. */
export const ChatBar = ({ as: Element, children, className }: ChatBarProps) => (
  <Element
    className={`relative z-10 shrink-0 ${className}`}
    style={{
      background: `url("${resolveAssetUrl(chatBarBackgroundUrl)}") top, linear-gradient(#3fa9f0, #2280cc 50%, #195f9f)`,
    }}
  >
    <div className="mx-auto max-w-[40rem]">{children}</div>
  </Element>
);
