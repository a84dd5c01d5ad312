const loading = new Map<string, Promise<void>>();

/** Runs a script of another host, once for the page. After a failure the next one who asks tries again. */
export function loadScript(address: string): Promise<void> {
  const known = loading.get(address);
  if (known) return known;
  const loaded = new Promise<void>((resolve, reject) => {
    const script = document.createElement("script");
    script.src = address;
    script.async = true;
    script.addEventListener("load", () => resolve());
    script.addEventListener("error", () => {
      script.remove();
      loading.delete(address);
      reject(new Error(`The script of ${new URL(address, location.href).host} could not be loaded`));
    });
    document.head.append(script);
  });
  loading.set(address, loaded);
  return loaded;
}
