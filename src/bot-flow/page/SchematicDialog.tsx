/*
 * Shows a right-to-left help dialog about what bots do. The open state lives here, so a parent
 * opens the dialog through the ref handle, while the header button, a dismissal of the overlay and
 * a click on the backdrop share one close function. The body turns the entries of
 * schematicSections into Section elements, which draw a chain of steps with details below.
 */
import { Fragment, type Ref, useImperativeHandle, useState } from 'react';
import { DialogOverlay } from '#ui/dialogs/DialogOverlay.tsx';
import { PanelButton } from '../sides/PanelButton.tsx';
import { type SchematicSection, schematicSections } from './schematicSections.ts';

export interface SchematicHandle {
  showModal: () => void;
}

const title = 'شماتیک رفتار ربات‌ها';

/** Help: what bots do in a room, and where the boards come in. */
export function SchematicDialog({ dialogRef }: { dialogRef: Ref<SchematicHandle> }) {
  const [isOpen, setOpen] = useState(false);
  // setOpen keeps its identity between renders, so the empty list is enough and the handle is made
  // once per mount.
  useImperativeHandle(dialogRef, () => ({ showModal: () => setOpen(true) }), []);
  const close = () => setOpen(false);
  return (
    <DialogOverlay
      open={isOpen}
      label={title}
      onDismiss={close}
      onBackdropClick={close}
      dir="rtl"
      layer="dialog"
    >
      <div className="m-auto max-h-[calc(100*var(--dvh)-32px)] w-[min(calc(100vw-32px),1024px)] overflow-y-auto overscroll-contain rounded-2xl border border-white/15 bg-[#1f2430] text-white">
        <header className="sticky top-0 flex items-center justify-between gap-3 border-white/10 border-b bg-[#1f2430] px-4 py-3">
          <h2 className="font-bold text-lg">{title}</h2>
          <PanelButton onClick={close}>بستن</PanelButton>
        </header>
        <div className="flex flex-col gap-4 p-4 text-sm leading-7">
          <p className="text-white/75">
            این شماتیک قابلیت‌های ربات‌ها را نشان می‌دهد. اجرای هر مسیر به تنظیمات و وضعیت اتاق بستگی دارد.
          </p>
          {schematicSections.map((section) => (
            <Section key={section.title} {...section} />
          ))}
        </div>
      </div>
    </DialogOverlay>
  );
}

/**
 * Texts serve as React keys, so steps and details must not repeat within a section, nor titles
 * among sections. An arrow precedes each step but the first: three steps give two arrows. It
 * points down in the narrow column and left in the wide right-to-left row.
 */
const Section = ({ title: heading, steps, details = [] }: SchematicSection) => (
  <section className="flex flex-col gap-3 rounded-xl border border-white/15 p-4">
    <h3 className="font-bold text-base text-sky-300">{heading}</h3>
    <ol className="flex flex-col gap-2 md:flex-row">
      {steps.map((step, index) => (
        <Fragment key={step}>
          {index > 0 && (
            <li aria-hidden="true" className="self-center text-sky-300 text-xl">
              <span className="md:hidden">↓</span>
              <span className="max-md:hidden">←</span>
            </li>
          )}
          <li className="rounded-lg bg-white/8 p-3 md:flex-1">{step}</li>
        </Fragment>
      ))}
    </ol>
    {details.map((detail) => (
      <p key={detail} className="text-white/75">
        {detail}
      </p>
    ))}
  </section>
);
