/*
 * Renders one character in a 3D canvas beside a button that exports it as a PNG. The scene hands
 * back a function that reads its canvas; it is kept in state and called at the click, so the saved
 * picture is the last frame drawn.
 */
import { Canvas } from '@react-three/fiber';
import { Suspense, useState } from 'react';
import { showFailure } from '#core/messages/showFailure.ts';
import { isAbortError } from '#core/rest/client.ts';
import type { SkinPreviewSubject } from '#rules/characterSkins.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { ShopPreviewScene } from './ShopPreviewScene.tsx';
import { previewPngSize, savePreviewPng } from './savePreviewPng.ts';
import './previews.css';

interface CharacterPreviewExportProps {
  subject: SkinPreviewSubject;
  bodyUrl: string;
}

/** Shows a character as in the shop and saves the picture with a transparent ground. */
export function CharacterPreviewExport({ subject, bodyUrl }: CharacterPreviewExportProps) {
  const { fileName, name } = subject;
  // Wrapped in an object because a state setter would call a bare function as an updater instead
  // of storing it. Null until the scene reports, and saving does nothing before then.
  const [capture, setCapture] = useState<{ readCanvas: () => HTMLCanvasElement } | null>(null);

  const save = async () => {
    if (!capture) return;
    try {
      await savePreviewPng(capture.readCanvas(), fileName);
    } catch (failure) {
      // Dismissing the file picker rejects with an abort error; that is the user's choice, so no
      // message is shown.
      if (!isAbortError(failure)) showFailure(failure, 'ذخیره PNG ناموفق بود');
    }
  };

  // `preserveDrawingBuffer` keeps the pixels after a frame is shown; without it a click between
  // frames could copy an empty canvas.
  return (
    <section className="flex flex-col items-center gap-2 rounded-xl bg-white p-3">
      <h2 className="text-lg font-bold">{name}</h2>
      <p className="text-center text-xs font-bold text-ink/70">
        اکشن ShopPreview · خروجی {previewPngSize}×{previewPngSize} · <bdi dir="ltr">{fileName}</bdi>
      </p>
      <Button3D text="ذخیره PNG" color="green" height="40px" onClick={save} />
      <div className="preview-checks aspect-square w-full max-w-128 rounded-xl">
        <Canvas
          orthographic
          dpr={1}
          camera={{ position: [0, 1.4, 4], zoom: 480, near: 0.01, far: 40 }}
          gl={{ alpha: true, antialias: true, preserveDrawingBuffer: true, premultipliedAlpha: false }}
        >
          <Suspense fallback={null}>
            <ShopPreviewScene bodyUrl={bodyUrl} onCaptureReady={(readCanvas) => setCapture({ readCanvas })} />
          </Suspense>
        </Canvas>
      </div>
    </section>
  );
}
