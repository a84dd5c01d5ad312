export const stopPropagation = (event: Readonly<{ stopPropagation(): void }>): void =>
  event.stopPropagation();

/** Leaves out the clicks with which somebody has just selected text. */
export const buildClickHandlerWithSelectionExclusion =
  <Values extends unknown[]>(handler: (...values: Values) => void) =>
  (...values: Values): void => {
    const selection = window.getSelection();
    if (selection?.type === "Range" && selection.toString() !== "") return;
    handler(...values);
  };

/**
 * Calls back when the last image below the element has loaded; at once when all have, unless only a load that is
 * still to come shall count. Answers the function that stops waiting.
 */
export function onImagesLoaded<Root extends Element = HTMLElement, Context = unknown>(
  callback: (root: Root | HTMLElement, context?: Context) => void,
  root: Root | HTMLElement = document.body,
  { runOnlyIfNoLoaded = false, context }: Readonly<{ runOnlyIfNoLoaded?: boolean; context?: Context }> = {},
): () => void {
  const images = [...root.querySelectorAll("img")];
  const loading = images.filter((image) => !image.complete);
  let left = loading.length;

  const stop = (): void => {
    for (const image of loading) image.removeEventListener("load", onLoad);
  };
  const finish = (): void => {
    stop();
    callback(root, context);
  };
  const onLoad = (): void => {
    left -= 1;
    if (left === 0) finish();
  };

  for (const image of loading) image.addEventListener("load", onLoad);
  if (images.length > 0 && left === 0 && !runOnlyIfNoLoaded) finish();
  return stop;
}
