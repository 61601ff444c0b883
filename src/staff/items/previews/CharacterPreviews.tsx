import { useEffect, useState } from 'react';
import { preloadMediaGltfList } from '#board-kit/loading/modelLoading.ts';
import { allSkinModelUrls, defaultSkinModelUrl, skinModelUrl } from '#board-kit/rig/skinModels.ts';
import { preloadGameAssets } from '#features/game/gameAssets.ts';
import type { SkinPreviewSubject } from '#rules/characterSkins.ts';
import { ListNotice } from '../../lists/ListNotice.tsx';
import { CharacterPreviewExport } from './CharacterPreviewExport.tsx';

/** Loads all characters once, so that changing from one to another is instant. */
export function CharacterPreviews({ subject }: { subject: SkinPreviewSubject }) {
  const [areModelsReady, setModelsReady] = useState(false);
  useEffect(() => {
    let isOpen = true;
    // After a failed preload the view still tries to load its own models.
    preloadGameAssets('table_arena')
      .catch(() => {})
      .then(() => {
        if (!isOpen) return;
        preloadMediaGltfList([defaultSkinModelUrl, ...allSkinModelUrls()]);
        setModelsReady(true);
      });
    return () => {
      isOpen = false;
    };
  }, []);
  if (!areModelsReady) return <ListNotice text="در حال آماده‌سازی مدل‌ها…" />;
  const bodyUrl = skinModelUrl(subject.skinId);
  return <CharacterPreviewExport key={`${subject.id} ${bodyUrl}`} subject={subject} bodyUrl={bodyUrl} />;
}
