/*
 * Lays out the button components, the pictures of the sprite atlas and the text presets on one
 * page for visual comparison. The colours and the sprites are read from the keys of their tables,
 * so an entry added to the palette or the atlas appears here without a change to this scene. The
 * page holds no state and passes no click handlers.
 */
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { FloatingActionButton } from '#ui/buttons/FloatingActionButton.tsx';
import { IconButton3D } from '#ui/buttons/IconButton3D.tsx';
import { type ButtonColor, buttonPalette } from '#ui/palette.ts';
import { dialogCloseIconUrl, micIconUrl, plusIconUrl } from '#ui/pictures/pictures.ts';
import { SpriteIcon } from '#ui/pictures/SpriteIcon.tsx';
import { type SpriteName, uiSpriteAtlas } from '#ui/pictures/spriteAtlas.ts';
import { PresetText } from '#ui/text/PresetText.tsx';

/**
 * `Object.keys` is typed as `string[]`, so the cast restores the names of the palette. The order
 * of the palette's entries decides the order of the buttons in both colour lists.
 */
const colors = Object.keys(buttonPalette) as ButtonColor[];

export function ButtonsScene() {
  // Widths are passed both as CSS text, `100%`, and as a number, 150. Icon buttons appear without
  // a size and with 28, 30 and 64, and the red and the smallest button show the disabled look.
  // Samples mix Persian and Latin letters and digits, since the font has to cover both. One of the
  // two floating buttons goes to the left, the other keeps its default position.
  return (
    <main className="min-h-dvh space-y-4 bg-[#8fcf7e] p-4">
      <div className="grid grid-cols-2 gap-3">
        {colors.map((color) => (
          <Button3D key={color} color={color} text="شروع بازی" width="100%" />
        ))}
      </div>
      <div className="flex flex-wrap items-center gap-3">
        <Button3D color="green" text="بله" height="36px" />
        <Button3D color="red" text="لغو" height="36px" disabled />
        <Button3D color="blue" text="START" />
        <Button3D color="yellow" text="۱۲۰ جم" width={150} />
      </div>
      <div className="flex flex-wrap items-center gap-3">
        {colors.map((color) => (
          <IconButton3D key={color} color={color} icon={plusIconUrl} iconAlt="plus" />
        ))}
        <IconButton3D icon={dialogCloseIconUrl} color="red" size={30} />
        <IconButton3D icon={micIconUrl} color="blue" size={64} />
        <IconButton3D icon={plusIconUrl} size={28} disabled />
      </div>
      <div className="flex flex-wrap gap-2">
        {(Object.keys(uiSpriteAtlas) as SpriteName[]).map((name) => (
          <SpriteIcon key={name} name={name} size={44} alt={name} />
        ))}
      </div>
      <div className="space-y-1">
        <PresetText as="p">متن بدنه ۱۲۳ 123</PresetText>
        <PresetText as="p" preset="title">
          عنوان بازی‌ها
        </PresetText>
        <PresetText as="p" preset="dialogTitle">
          عنوان گفت‌وگو
        </PresetText>
        <PresetText as="p" preset="outlinedWhite" className="text-2xl">
          می‌شود، نمی‌توانید 0123456789
        </PresetText>
        <PresetText preset="levelBadge">128</PresetText>
      </div>
      <FloatingActionButton aria-label="ساخت اتاق" />
      <FloatingActionButton aria-label="در حال ساخت" position="left" isLoading />
    </main>
  );
}
