/** Marks the label of a switch in the viewport while it is on. */
export function markSwitch(box: HTMLInputElement) {
  box.closest('label')?.classList.toggle('on', box.checked);
}
