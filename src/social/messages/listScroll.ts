/** An upward scroll that ends this close to the top loads older messages. */
const loadOlderThresholdPx = 80;
/** The list follows new messages while it is this close to its end. */
const followDistancePx = 80;
/** After the list was moved by the app, older messages are not loaded for this long. */
const settleMs = 150;

type ScrollBox = Pick<HTMLElement, 'scrollTop' | 'scrollHeight' | 'clientHeight'>;

/** Scroll position of a list whose newest messages are at its end. */
export function createListScroll(loadOlder: () => void) {
  let box: ScrollBox | null = null;
  let followsNewest = true;
  let lastTop = 0;
  /** From the upper edge of the visible part to the end of the list. */
  let heightBelow = 0;
  let firstTime: number | undefined;
  let jumpsToNewest = false;
  let mayLoad = false;
  let settling: ReturnType<typeof setTimeout> | undefined;

  function note({ scrollHeight, scrollTop }: ScrollBox) {
    lastTop = scrollTop;
    heightBelow = scrollHeight - scrollTop;
  }

  function settle() {
    mayLoad = false;
    clearTimeout(settling);
    settling = setTimeout(() => {
      mayLoad = true;
    }, settleMs);
  }

  function showNewest() {
    if (!box) return;
    settle();
    box.scrollTop = box.scrollHeight;
    note(box);
  }

  return {
    /** Starts at the newest message. Returns a function that ends it. */
    attach(element: ScrollBox) {
      box = element;
      followsNewest = true;
      showNewest();
      return () => {
        box = null;
        clearTimeout(settling);
      };
    },
    /** The next change of the messages is shown from its end, wherever the reader is. */
    jumpToNewest() {
      followsNewest = true;
      jumpsToNewest = true;
    },
    /** For every scroll event. */
    follow() {
      if (!box) return;
      const { clientHeight, scrollHeight, scrollTop } = box;
      const isUpward = scrollTop < lastTop - 1;
      followsNewest = scrollHeight - scrollTop - clientHeight < followDistancePx;
      note(box);
      const overflow = scrollHeight - clientHeight;
      if (!isUpward || !mayLoad || scrollTop > loadOlderThresholdPx) return;
      if (overflow > loadOlderThresholdPx) loadOlder();
    },
    /** For every change of the messages, before the browser paints it. `newFirstTime`: time of the first message. */
    keepPlace(newFirstTime: number | undefined) {
      const isExtended =
        !jumpsToNewest && newFirstTime !== undefined && firstTime !== undefined && newFirstTime < firstTime;
      firstTime = newFirstTime;
      jumpsToNewest = false;
      if (!box) return;
      if (isExtended) {
        settle();
        // Just outside the threshold, so that the next page is not loaded at once.
        box.scrollTop = Math.max(box.scrollHeight - heightBelow, loadOlderThresholdPx + 1);
        note(box);
      } else if (followsNewest) {
        showNewest();
      }
    },
    /** For every change of the list's or its messages' size: the keyboard opened, or a picture has loaded. */
    resize() {
      if (!box) return;
      if (followsNewest) showNewest();
      else note(box);
    },
  };
}

export type ListScroll = ReturnType<typeof createListScroll>;
