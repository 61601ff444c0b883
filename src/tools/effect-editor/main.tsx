import { createRoot } from 'react-dom/client';
import { EffectViewerApp } from './EffectViewerApp.tsx';
import './editor.css';

const page = document.getElementById('editor');
if (page) createRoot(page).render(<EffectViewerApp />);
