import { createPortal } from 'react-dom';
import { getSplashBackgroundUrl } from '../start/splash.ts';
import { UpdateGate } from './UpdateGates.tsx';

/** Replaces the app until it is updated. */
export function ForcedUpdateScreen({ serverVersion }: { serverVersion: string }) {
  return (
    <>
      {createPortal(
        <div className="app-splash-backdrop">
          <img src={getSplashBackgroundUrl()} alt="" className="app-splash-image" />
        </div>,
        document.body,
      )}
      <UpdateGate open serverVersion={serverVersion} />
    </>
  );
}
