import type { Size } from "korvessa-ui/components/maps/scale";
import { useEffect, useState } from "korvessa-vendor/react";

type Loaded = Readonly<{ url: string; size: Size | undefined }>;

/** How large a picture is by itself. Nothing until it has come, null when there is none to be had. */
export function usePictureSize(url: string | undefined): Size | null | undefined {
  const [loaded, setLoaded] = useState<Loaded>();
  useEffect(() => {
    if (!url) return undefined;
    const picture = new Image();
    const end = (): void => {
      const { naturalWidth: width, naturalHeight: height } = picture;
      setLoaded({ url, size: width && height ? { width, height } : undefined });
    };
    picture.addEventListener("load", end);
    picture.addEventListener("error", end);
    picture.src = url;
    return () => {
      picture.removeEventListener("load", end);
      picture.removeEventListener("error", end);
    };
  }, [url]);
  if (!url) return null;
  return loaded?.url === url ? (loaded.size ?? null) : undefined;
}
