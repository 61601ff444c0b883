import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { MemoryRouter } from 'react-router';
import './gallery.css';
import { scenes } from './scenes.tsx';

const name = location.hash.slice(1);
const Scene = scenes[name];
const root = document.getElementById('root');
if (!root) throw new Error('The page has no root');

createRoot(root).render(
  <StrictMode>
    <QueryClientProvider client={new QueryClient()}>
      <MemoryRouter>
        {Scene ? (
          <Scene />
        ) : (
          <ul className="p-6 text-lg">
            {Object.keys(scenes).map((scene) => (
              <li key={scene}>
                <a
                  href={`#${scene}`}
                  onClick={() => {
                    location.hash = scene;
                    location.reload();
                  }}
                >
                  {scene}
                </a>
              </li>
            ))}
          </ul>
        )}
      </MemoryRouter>
    </QueryClientProvider>
  </StrictMode>,
);
