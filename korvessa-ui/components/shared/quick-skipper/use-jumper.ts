import { useState } from "korvessa-vendor/react";

/** What a list learns of its jump bar: whether it has one, whether that is shown, and how to hide it. */
export type JumperState = Readonly<{
  quickSkipperEnabled: boolean;
  quickSkipperVisible: boolean;
  onToggleQuickSkipperShow: (isShown: boolean) => void;
}>;

export function useJumper(isEnabled: boolean): JumperState {
  const [isShown, setIsShown] = useState(true);
  return {
    quickSkipperEnabled: isEnabled,
    quickSkipperVisible: isEnabled && isShown,
    onToggleQuickSkipperShow: setIsShown,
  };
}
