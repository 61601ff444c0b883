/*
 * Covers the page with the splash picture, portaled into the body, and opens UpdateGate over it.
 * As dismissible isn't passed, the gate takes its forced form, which the user can't postpone.
 */
import { createPortal } from 'react-dom';
import { getSplashBackgroundUrl } from '../start/splash.ts';
import { UpdateGate } from './UpdateGates.tsx';

interface ForcedUpdateScreenProps {
  serverVersion: string;
  onCorrect?: () => void;
}

/** Replaces the app until it is updated. */
export function ForcedUpdateScreen({ serverVersion, onCorrect }: ForcedUpdateScreenProps) {
  return (
    <>
      {createPortal(
        <div className="app-splash-backdrop">
          <img src={getSplashBackgroundUrl()} alt="" className="app-splash-image" />
        </div>,
        document.body,
      )}
      <UpdateGate open serverVersion={serverVersion} onCorrect={onCorrect} />
    </>
  );
}
