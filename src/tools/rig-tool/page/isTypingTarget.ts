const keylessInputs = ['checkbox', 'range', 'radio'];

/** Whether an element uses the letters that are typed while it has the focus. */
export const isTypingTarget = (target: EventTarget | null): boolean =>
  target instanceof HTMLInputElement
    ? !keylessInputs.includes(target.type)
    : target instanceof HTMLSelectElement || target instanceof HTMLTextAreaElement;
