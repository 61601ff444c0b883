import { type ComponentType, useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react';
import { showToast } from '#core/messages/toastStore.ts';
import { MissingScript, reloadForScript } from './missingScript.ts';

/** A lazily loaded component. */
interface Part<Props> {
  get: () => ComponentType<Props> | null;
  subscribe: (listener: () => void) => () => void;
  load: () => Promise<void>;
}

let endStart = () => {};

/**
 * Resolves when the first page is shown: until then nothing may be loaded in advance. Pages without a splash screen
 * resolve it at once.
 */
export const startHasEnded = new Promise<void>((resolve) => {
  if (globalThis.document?.getElementById('app-splash')) endStart = resolve;
  else resolve();
});

export const noteEndOfStart = () => endStart();

/** Components that have not been preloaded yet, in the order of their definition. */
const waiting: (() => Promise<void>)[] = [];
let isLoadingAhead = false;

const nextQuietMoment = () =>
  new Promise<void>((resolve) => {
    if ('requestIdleCallback' in window) requestIdleCallback(() => resolve(), { timeout: 3000 });
    else setTimeout(resolve, 200);
  });

/** Preloads all lazy components while the browser is idle, so that they open without a delay. */
async function loadAhead() {
  if (isLoadingAhead) return;
  isLoadingAhead = true;
  await startHasEnded;
  for (let load = waiting.shift(); load; load = waiting.shift()) {
    await nextQuietMoment();
    // A failed component is loaded again when it is rendered.
    await load().catch(() => {});
  }
  isLoadingAhead = false;
}

function createPart<Props>(
  importPart: () => Promise<ComponentType<Props>>,
  isLoadedAhead = true,
): Part<Props> {
  let component: ComponentType<Props> | null = null;
  let loading: Promise<void> | null = null;
  const listeners = new Set<() => void>();
  const load = async () => {
    try {
      component = await importPart();
    } finally {
      loading = null;
    }
    for (const listener of listeners) listener();
  };
  const part: Part<Props> = {
    get: () => component,
    subscribe: (listener) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    load: () => {
      if (component) return Promise.resolve();
      loading ??= load();
      return loading;
    },
  };
  if (isLoadedAhead) {
    waiting.push(part.load);
    void loadAhead();
  }
  return part;
}

interface PartProps<Props> {
  part: Part<Props>;
  props: Props;
}

function PagePart<Props extends object>({ part, props }: PartProps<Props>) {
  const Page = useSyncExternalStore(part.subscribe, part.get);
  const [failure, setFailure] = useState<MissingScript | null>(null);
  useEffect(() => {
    part.load().catch((error) => setFailure(new MissingScript(error)));
  }, [part]);
  // Handled by the route's error page, which reloads the page or offers it.
  if (failure) throw failure;
  return Page && <Page {...props} />;
}

/**
 * A lazily loaded page; renders nothing until it has loaded. Pages that few people may open, such as the staff's, are
 * not loaded ahead.
 */
export function pageOnDemand<Props extends object>(
  importPage: () => Promise<ComponentType<Props>>,
  { ahead = true } = {},
): ComponentType<Props> {
  const part = createPart(importPage, ahead);
  return (props) => <PagePart part={part} props={props} />;
}

type DialogProps = ({ open: boolean } | { isOpen: boolean }) & { onClose: () => void };

interface DialogPartProps<Props> extends PartProps<Props> {
  isUnasked: boolean;
}

function DialogPart<Props extends DialogProps>({ part, props, isUnasked }: DialogPartProps<Props>) {
  const open = 'open' in props ? props.open : props.isOpen;
  const Dialog = useSyncExternalStore(part.subscribe, part.get);
  const [wasOpened, setWasOpened] = useState(open);
  if (open && !wasOpened) setWasOpened(true);
  const giveUp = useEffectEvent(async () => {
    if (isUnasked) return props.onClose();
    if (await reloadForScript()) return;
    showToast('اتصال اینترنت را بررسی کنید و دوباره تلاش کنید.');
    props.onClose();
  });
  useEffect(() => {
    if (open) part.load().catch(giveUp);
  }, [part, open]);
  return wasOpened && Dialog && <Dialog {...props} />;
}

/**
 * A lazily loaded dialog or sheet, mounted when it is first opened. One that opens without the user's doing is left out
 * when it does not load: a reload would take away what he is typing.
 */
export function dialogOnDemand<Props extends DialogProps>(
  importDialog: () => Promise<ComponentType<Props>>,
  { isUnasked = false } = {},
): ComponentType<Props> {
  const part = createPart(importDialog);
  return (props) => <DialogPart part={part} props={props} isUnasked={isUnasked} />;
}
