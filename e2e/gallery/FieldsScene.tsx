/*
 * Shows text and select fields in their light and dark tones, with hints, errors, sizes and a
 * disabled state.
 */
import { useState } from 'react';
import { SelectField } from '#ui/fields/SelectField.tsx';
import { TextField } from '#ui/fields/TextField.tsx';

/**
 * The second option is disabled, so only the first can be picked.
 */
const options = [
  { value: 'a', label: 'تهران' },
  { value: 'b', label: 'اصفهان', disabled: true },
];

export function FieldsScene() {
  // Both tones share this value, so choosing a city in one section changes the other too. The
  // empty text matches neither option, which leaves the field at its placeholder at first.
  const [city, setCity] = useState('');
  return (
    <main className="min-h-dvh bg-cream">
      {(['light', 'dark'] as const).map((tone) => (
        <section key={tone} className={`space-y-3 p-4 ${tone === 'dark' ? 'bg-night' : ''}`}>
          <TextField tone={tone} size="sm" label="نام" placeholder="نام شما" />
          <TextField
            tone={tone}
            label="شماره"
            hint="با صفر شروع کنید"
            defaultValue="0912"
            dir="ltr"
            endAdornment="📱"
          />
          <TextField tone={tone} size="lg" error="این نام کوتاه است" hint="x" defaultValue="ع" />
          <SelectField
            tone={tone}
            options={options}
            placeholder="انتخاب کنید"
            value={city}
            onChange={(event) => setCity(event.target.value)}
          />
          <TextField tone={tone} multiline rows={2} placeholder="توضیحات..." disabled />
        </section>
      ))}
    </main>
  );
}
