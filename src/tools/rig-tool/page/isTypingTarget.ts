const keylessInputs = ['checkbox', 'range', 'radio'];

/** Whether keys pressed there write or choose something. */
export const isTypingTarget = (target: EventTarget | null): boolean =>
  target instanceof HTMLInputElement
    ? !keylessInputs.includes(target.type)
    : target instanceof HTMLSelectElement || target instanceof HTMLTextAreaElement;
