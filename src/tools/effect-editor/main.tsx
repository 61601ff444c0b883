/*
 * Mounts the editor if the page has its element, and asks before leaving while there is unsaved
 * work.
 */
import { createRoot } from 'react-dom/client';
import { askBeforeLeaving } from '../askBeforeLeaving.ts';
import { editorStore, hasUnsavedWork } from './document/editor.ts';
import { EffectViewerApp } from './EffectViewerApp.tsx';
import './editor.css';

const page = document.getElementById('editor');
if (page) createRoot(page).render(<EffectViewerApp />);
askBeforeLeaving(() => hasUnsavedWork(editorStore.getState()));
