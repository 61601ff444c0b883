/*
 * Starts the app in the browser: the core download and the native layout begin at once, while
 * rendering waits for the payment channel. The query cache and the router are created once at
 * module level, outside React, so re-renders keep the same instances.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { createBrowserRouter, RouterProvider } from 'react-router';
import '#ui/theme.css';
import { initPaymentChannel } from '#core/paymentChannel.ts';
import { routes } from './routes.tsx';
import { createServerDataCache } from './session/serverDataCache.ts';
import { startCoreDownload } from './start/coreDownload.ts';
import { setupNativeAppLayout, setupPortraitLock } from './start/nativeLayout.ts';

async function startApp() {
  // Components can therefore rely on this step having finished before their first render.
  await initPaymentChannel();
  const root = document.getElementById('root');
  if (!root) throw new Error('The page has no root element');
  createRoot(root).render(
    <StrictMode>
      <QueryClientProvider client={serverDataCache}>
        <RouterProvider router={appRouter} />
      </QueryClientProvider>
    </StrictMode>,
  );
}

startCoreDownload();
setupNativeAppLayout();
setupPortraitLock();
const serverDataCache = createServerDataCache();
const appRouter = createBrowserRouter(routes);
startApp();
