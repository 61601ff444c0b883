/** Lets the browser ask before the page is closed or loaded anew. */
export function askBeforeLeaving(hasUnsavedWork: () => boolean) {
  window.addEventListener('beforeunload', (event) => {
    if (hasUnsavedWork()) event.preventDefault();
  });
}
