import type { RouteFamily } from './api.ts';
import { settings } from './settings.ts';

/** Every family of REST calls under /api. Where two paths fit a request, the one without parameters wins. */
export const routeFamilies: RouteFamily[] = [settings];
