import { mergeConfig } from 'vite';
import app from './vite.config.ts';

/** The artists' pages. Built on their own, so that the app's scripts are not split for them. */
export default mergeConfig(app, {
  build: {
    emptyOutDir: false,
    copyPublicDir: false,
    manifest: false,
    rolldownOptions: { input: ['effect-viewer/index.html', 'model-rig-auto/index.html'] },
  },
});
