import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { MemoryRouter } from 'react-router';
import './gallery.css';
import { enterGallery } from './people.ts';
import { scenes } from './scenes.tsx';

const name = location.hash.slice(1);
const Scene = scenes[name];
const root = document.getElementById('root');
if (!root) throw new Error('The page has no root');

const cache = new QueryClient();
enterGallery(cache);

createRoot(root).render(
  <StrictMode>
    <QueryClientProvider client={cache}>
      <MemoryRouter initialEntries={['/games']}>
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
