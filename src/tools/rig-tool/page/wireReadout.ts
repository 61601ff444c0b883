/** Shows a slider's value beside it. */
export function wireReadout(slider: HTMLInputElement, readout: HTMLElement, digits: number) {
  slider.addEventListener('input', () => {
    readout.textContent = slider.valueAsNumber.toFixed(digits);
  });
}
