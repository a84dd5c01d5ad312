import { useState } from "korvessa-vendor/react";

type Options<Given extends readonly unknown[]> = Readonly<{
  /** Called after the panel was opened, with what it was opened with, and with null after it was closed. */
  afterOpenClose?: (...given: Given | [null]) => void;
}>;

/** Opens and closes a panel at once; what is in it may come a moment later. */
export function useOverlay<Given extends readonly unknown[] = readonly unknown[]>({
  afterOpenClose,
}: Options<Given> = {}) {
  const [isVisible, setIsVisible] = useState(false);
  const [isLoading, setIsLoading] = useState(false);
  return {
    isVisible,
    isLoading,
    open: (...given: Given): void => {
      setIsVisible(true);
      setIsLoading(true);
      setTimeout(() => {
        afterOpenClose?.(...given);
        setIsLoading(false);
      });
    },
    close: (): void => {
      setIsVisible(false);
      setTimeout(() => {
        setIsLoading(false);
        afterOpenClose?.(null);
      });
    },
  };
}
