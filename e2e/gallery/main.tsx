/*
 * Starts the gallery page, which shows the scene named by the address's hash or else links to all
 * scenes. The session and the query cache are filled before the first render, so that widgets find
 * their data at once.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { StrictMode, useEffect, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { MemoryRouter } from 'react-router';
import './gallery.css';
import { enterGallery } from './people.ts';
import { scenes } from './scenes.tsx';

const root = document.getElementById('root');
if (!root) throw new Error('The page has no root');

const cache = new QueryClient();
enterGallery(cache);

/** The scene that the address names, mounted anew whenever that changes; without a name a list of all. */
function Gallery() {
  // The number serves only as the router's key: a new one discards the old scene's state and
  // route, and the render it causes reads the new hash.
  const [visit, setVisit] = useState(0);
  useEffect(() => {
    const showNext = () => setVisit((last) => last + 1);
    addEventListener('hashchange', showNext);
    return () => removeEventListener('hashchange', showNext);
  }, []);
  const Scene = scenes[location.hash.slice(1)];
  return (
    <MemoryRouter key={visit} initialEntries={['/games']}>
      {Scene ? (
        <Scene />
      ) : (
        <ul className="p-6 text-lg">
          {Object.keys(scenes).map((scene) => (
            <li key={scene}>
              <a href={`#${scene}`}>{scene}</a>
            </li>
          ))}
        </ul>
      )}
    </MemoryRouter>
  );
}

createRoot(root).render(
  <StrictMode>
    <QueryClientProvider client={cache}>
      <Gallery />
    </QueryClientProvider>
  </StrictMode>,
);
