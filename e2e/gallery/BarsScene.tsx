/*
 * Shows progress bars, toggle switches, panels and a dropdown menu on one page with fixed sample
 * values. Two pieces of state make it respond: one boolean drives the first two switches, and a
 * menu choice is written as text into the paragraph marked `chosen`, where a test can read it.
 */
import { useState } from 'react';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { ToggleSwitch } from '#ui/buttons/ToggleSwitch.tsx';
import { DropdownMenu } from '#ui/dialogs/DropdownMenu.tsx';
import { BarPanel } from '#ui/panels/BarPanel.tsx';
import { CardPanel } from '#ui/panels/CardPanel.tsx';
import { GlassPanel } from '#ui/panels/GlassPanel.tsx';
import { GlossProgressBar } from '#ui/panels/GlossProgressBar.tsx';
import { SpriteIcon } from '#ui/pictures/SpriteIcon.tsx';

export function BarsScene() {
  // The first two menu items store their own label here. The danger item has an empty handler, so
  // choosing it leaves the earlier text in place.
  const [chosen, setChosen] = useState('');
  // The first switch shows this value and the second its negation, so a change of either moves
  // both: the pair goes from on and off to off and on. The third switch is disabled and constantly
  // on, whatever this state is.
  const [checked, setChecked] = useState(true);
  return (
    <main className="min-h-dvh space-y-3 bg-[#2c6aa6] p-4">
      <GlossProgressBar value={0} />
      <GlossProgressBar value={37.6} />
      <GlossProgressBar value={150} size="sm" />
      <div className="flex gap-4">
        <ToggleSwitch checked={checked} onChange={setChecked} aria-label="روشن" />
        <ToggleSwitch checked={!checked} onChange={() => setChecked(!checked)} aria-label="خاموش" />
        <ToggleSwitch checked disabled onChange={() => {}} aria-label="بسته" />
      </div>
      <div className="grid h-44 grid-cols-2 gap-3">
        <CardPanel>
          <div className="m-auto text-center">
            <SpriteIcon name="shop" size={72} />
            <p className="font-display text-lg">کارت بازی</p>
          </div>
        </CardPanel>
        <CardPanel>
          <p className="p-4 font-bold">متن دیگری روی کارت</p>
        </CardPanel>
      </div>
      <BarPanel>
        <p className="px-4 font-bold">یک ردیف خودکار</p>
      </BarPanel>
      <BarPanel height={72}>
        <SpriteIcon name="leaderboard" size={44} className="ms-3" />
        <p className="px-3 font-bold">ردیف بلندتر</p>
      </BarPanel>
      <GlassPanel>
        <p className="px-4 font-bold text-white">شیشه‌ای</p>
      </GlassPanel>
      <DropdownMenu
        trigger={<Button3D text="منو" color="blue" />}
        items={[
          { label: 'مشاهده پروفایل', onClick: () => setChosen('مشاهده پروفایل') },
          { label: 'دعوت به بازی', onClick: () => setChosen('دعوت به بازی') },
          { label: 'اخراج از اتاق', onClick: () => {}, variant: 'danger' },
        ]}
      />
      <p data-testid="chosen" className="text-white">
        {chosen}
      </p>
    </main>
  );
}
