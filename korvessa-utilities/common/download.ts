type Callbacks = Readonly<{ onReady?: () => void; onFail?: () => void }>;

/** Addresses come from people's files, and one that holds a script would run it in this page's name. */
function openInNewTab(address: string): void {
  const isWeb = /^(?:https?|blob):$/.test(new URL(address, window.location.href).protocol);
  if (!isWeb) return;
  const tab = window.open(address, "_blank");
  if (tab) tab.opener = null;
  // Safari refuses a window that opens so long after the click.
  else window.location.assign(address);
}

/** Safari asks first whether the file is to be saved, and reads it only then. */
const TIME_TO_ANSWER = 60_000;

/** Gives people a file that the page has at hand or has made. */
export function saveFile(content: Blob, filename: string): void {
  const address = URL.createObjectURL(content);
  const link = document.createElement("a");
  link.href = address;
  link.download = filename;
  document.body.append(link);
  link.click();
  link.remove();
  setTimeout(() => URL.revokeObjectURL(address), TIME_TO_ANSWER);
}

/**
 * Saves a file of another host under a name, which a plain link cannot do. A file of this host, and one that
 * cannot be fetched, opens in a new tab instead.
 */
export async function downloadExternalUrl(
  address: string,
  filename: string,
  { onReady, onFail }: Callbacks = {},
): Promise<void> {
  let content: Blob | undefined;
  try {
    const response = await fetch(address);
    if (!response.ok) throw new Error(`${address} answers with status ${response.status}`);
    const isOurs = response.url.startsWith(`${window.location.protocol}//${window.location.host}`);
    if (!isOurs) content = await response.blob();
  } catch {
    // The new tab shows what is wrong.
    onFail?.();
    openInNewTab(address);
    return;
  }
  onReady?.();
  if (content) saveFile(content, filename);
  else openInNewTab(address);
}
