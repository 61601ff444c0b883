/*
 * Places a section title over a ribbon picture. The text is positioned absolutely, at a percentage
 * of the wrapper's height, so it lies on the ribbon without adding to its size.
 */
import { mediaUrl } from '#media/mediaUrl.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { PresetText } from '#ui/text/PresetText.tsx';

const ribbonUrl = mediaUrl('src/assets/kit/ribbon.svg');

/** Ribbon with the title of a section. */
export function SectionBanner({ text }: { text: string }) {
  return (
    <div className="relative mx-auto mt-5 mb-3 w-64">
      <AssetImage src={ribbonUrl} draggable={false} className="w-full" />
      <PresetText
        as="h3"
        preset="outlinedWhite"
        className="absolute inset-x-0 top-[9%] text-center text-lg leading-7 tracking-[0.18em]"
      >
        {text}
      </PresetText>
    </div>
  );
}
